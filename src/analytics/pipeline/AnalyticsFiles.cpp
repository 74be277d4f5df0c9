#include "analytics/pipeline/AnalyticsFiles.h"

#include "core/Platform.h"
#include "core/json/JSONSerializer.h"
#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"

#include <sstream>

namespace Zephrun {
namespace {

constexpr std::string_view persistentDataFile = "persistent_data.log";

std::string AnalyticsPath(std::string_view fileName) {
    return Format("{0}/{1}", Files::DataFolder(), fileName);
}

// Calls `use` with each line that is a JSON object, and its text.
template <class Use>
void ForEachJsonLine(const std::string& text, const Use& use) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        try {
            const JSONPtr<IJsonObject> node = JSONSerializer::Decode(line);
            if (const auto* object = dynamic_cast<const JSONHashtable*>(node.get())) use(*object, line);
        } catch (const DuplicateKeyError&) {
        }
    }
}

} // namespace

std::string AnalyticsFiles::EncodeEvents(const AnalyticsBatch& events) {
    std::string lines;
    for (const auto& event : events) {
        lines += "{\"data\":";
        event->Encode(lines);
        lines += ", \"event_attempts\":" + ToText(event->EventAttempts()) + "}\n";
    }
    return lines;
}

AnalyticsBatch AnalyticsFiles::TakeEvents(std::string_view fileName) {
    AnalyticsBatch events;
    try {
        const std::string path = AnalyticsPath(fileName);
        const std::optional<std::string> text = Files::ReadWhole(path);
        if (!text) return events;
        // If the file cannot be deleted, the next start would read the same events again.
        Files::Delete(path);
        ForEachJsonLine(*text, [&](const JSONHashtable& object, std::string_view) {
            const JSONHashtable* const data = object.GetObject("data");
            const int32_t attempts = std::max(object.GetInt("event_attempts"), 0);
            if (data) events.push_back(AnalyticsEventDataHolder::Create(data->Clone(), attempts));
        });
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
    return events;
}

void AnalyticsFiles::StoreValue(std::string_view key, std::string_view value) {
    try {
        const std::string path = AnalyticsPath(persistentDataFile);
        std::string text;
        ForEachJsonLine(Files::ReadWhole(path).value_or(""),
                        [&](const JSONHashtable& object, const std::string& line) {
                            if (!object.ContainsKey(key)) text += line + "\n";
                        });
        const JSONPtr<JSONHashtable> entry = JSONHashtable::Create();
        entry->Add(key, value);
        Files::WriteWhole(path, text + JSONSerializer::Encode(*entry) + "\n");
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
}

std::optional<std::string> AnalyticsFiles::FindValue(std::string_view key) {
    try {
        const std::optional<std::string> text = Files::ReadWhole(AnalyticsPath(persistentDataFile));
        if (!text) return {};
        std::string value;
        ForEachJsonLine(*text, [&](const JSONHashtable& object, std::string_view) {
            if (object.ContainsKey(key)) value = object.GetString(key);
        });
        return value;
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
        return {};
    }
}

} // namespace Zephrun

#pragma once

#include "core/json/JSONHashtable.h"

namespace Zephrun {

// JSON texts to nodes and back.
class JSONSerializer {
public:
    static std::string Encode(const IJsonObject& json) {
        json.Encode(EmptyBuilder());
        return s_tempStringBuilder;
    }
    // A JSON array of what a list of nodes holds.
    template <class T>
    static std::string Encode(const std::vector<JSONPtr<T>>& json) {
        EncodeList(json, EmptyBuilder());
        return s_tempStringBuilder;
    }

    // The first value of the text; what follows is ignored. Missing and surplus commas are forgiven. Null and
    // a text that is no JSON give none; `success` tells them apart. A DuplicateKeyError when an object names
    // a member twice.
    static JSONPtr<IJsonObject> Decode(std::string_view json, bool* success = nullptr);
    // The value when it is a T, an object or an array; else none, and the text is logged.
    template <class T>
    static JSONPtr<T> Decode(std::string_view json) {
        JSONPtr<IJsonObject> node = Decode(json);
        if (!dynamic_cast<T*>(node.get())) {
            LogFailure(json);
            return nullptr;
        }
        return JSONPtr<T>(static_cast<T*>(node.release()));
    }

private:
    // Keeps its memory, so that only the result is allocated.
    static inline thread_local std::string s_tempStringBuilder;

    static std::string& EmptyBuilder() {
        s_tempStringBuilder.clear();
        return s_tempStringBuilder;
    }
    static void LogFailure(std::string_view json);
};

} // namespace Zephrun

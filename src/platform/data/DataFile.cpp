#include "platform/data/DataFile.h"

#include "platform/Errors.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace platform {
namespace {

// The readers of data files are recursive, so unlimited nesting would overflow the stack. Real files nest
// about ten levels deep.
constexpr int maxElementDepth = 64;

// Stops at the first element that is nested too deeply. The traversal itself is not recursive.
struct DepthCheck : pugi::xml_tree_walker {
    pugi::xml_node m_tooDeep;

    bool for_each(pugi::xml_node& node) override {
        if (node.type() == pugi::node_element && depth() >= maxElementDepth) m_tooDeep = node;
        return m_tooDeep.empty();
    }
};

} // namespace

DataFile::DataFile(const std::filesystem::path& path) : m_path(path) {
    const pugi::xml_parse_result result = m_document.load_file(path.c_str());
    if (result.status == pugi::status_file_not_found)
        throw DataError(path.string() + ": there is no such file");
    if (!result) throw DataError(Location(path, result.offset) + result.description());
    if (DepthCheck check; !m_document.traverse(check))
        Fail(check.m_tooDeep,
             "elements are nested more than " + std::to_string(maxElementDepth) + " levels deep");
}

void DataFile::Fail(pugi::xml_node at, const std::string& message) const {
    throw DataError(Location(m_path, at.offset_debug()) + message);
}

// pugixml does not store line numbers. Errors are rare, so lines are counted only when one is reported.
std::string DataFile::Location(const std::filesystem::path& path, std::ptrdiff_t offset) {
    std::ifstream file(path, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(file), {});
    const auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text));
    return path.string() + ":" + std::to_string(1 + std::count(text.begin(), end, '\n')) + ": ";
}

} // namespace platform

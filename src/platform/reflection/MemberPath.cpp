/*
 * Cuts one step at a time off a member path until the path is empty.
 */
#include "platform/reflection/MemberPath.h"

namespace platform {

MemberStep MemberStep::Take(std::string_view& path) {
    const std::size_t dot = path.find('.');
    MemberStep step{.Name = path.substr(0, dot), .IsLast = dot == path.npos};
    path.remove_prefix(step.IsLast ? path.size() : dot + 1);
    // "lanes[2]" becomes the name "lanes" and the index "2".
    if (const std::size_t bracket = step.Name.find('['); bracket != step.Name.npos) {
        step.Index = step.Name.substr(bracket + 1, step.Name.find(']', bracket) - bracket - 1);
        step.Name = step.Name.substr(0, bracket);
    }
    return step;
}

} // namespace platform

#pragma once

#include "platform/objects/Engine.h"
#include "platform/sound/SoundClip.h"
#include "platform/sound/SoundOutput.h"

// Collects the names of the clips that start while it exists, such as "sounds/run/jump". It needs no audio
// device. It belongs to the current engine, so a restart ends it.
class SoundLog {
public:
    using Names = std::vector<std::string>;

    SoundLog() {
        platform::Engine::State<platform::SoundOutput>().OnClipStarted =
            [log = std::weak_ptr(m_names)](const platform::SoundClip& clip) {
                if (const auto names = log.lock()) names->push_back(clip.Name());
            };
    }

    // Returns the names since the last call, in order. With a prefix, the other names are dropped and the
    // prefix is cut off.
    Names Take(std::string_view prefix = {}) {
        Names taken;
        for (const std::string& name : std::exchange(*m_names, {})) {
            if (name.starts_with(prefix)) taken.push_back(name.substr(prefix.size()));
        }
        return taken;
    }

private:
    std::shared_ptr<Names> m_names = std::make_shared<Names>();
};

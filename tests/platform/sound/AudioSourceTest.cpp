#include "platform/sound/AudioSource.h"
#include "platform/objects/Object.h"
#include "tests/platform/EngineTest.h"

namespace platform {
namespace {

class AudioSourceTest : public EngineTest {
protected:
    static std::shared_ptr<SoundClip> MakeClip(double seconds) {
        return std::make_shared<SoundClip>(std::vector<int16_t>(static_cast<std::size_t>(seconds * 1000)),
                                           1000);
    }

    AudioSource& m_source = Object::Make("speaker").Add<AudioSource>();
};

TEST_F(AudioSourceTest, IgnoresTheTimeScale) {
    Time::SetScale(0);
    m_source.SetClip(MakeClip(1));
    m_source.Play();
    EXPECT_TRUE(m_source.IsPlaying());
    RunFrames(9, 0.1);
    EXPECT_TRUE(m_source.IsPlaying());
    m_source.Pause();
    RunFrames(9, 0.1);
    m_source.Play(); // resumes
    EXPECT_TRUE(m_source.IsPlaying());
    RunFrames(2, 0.1);
    EXPECT_FALSE(m_source.IsPlaying());
}

TEST_F(AudioSourceTest, StopsWhenItsObjectIsDeactivated) {
    m_source.loop = true;
    m_source.SetClip(MakeClip(1));
    m_source.Play();
    m_source.PlayOneShot(MakeClip(1));
    m_source.Owner().SetActive(false);
    EXPECT_FALSE(m_source.IsPlaying());
    m_source.Play();
    m_source.Owner().SetActive(true);
    RunFrames(1);
    EXPECT_FALSE(m_source.IsPlaying());

    m_source.Play();
    m_source.SetClip(nullptr);
    m_source.Play();
    EXPECT_FALSE(m_source.IsPlaying());
}

} // namespace
} // namespace platform

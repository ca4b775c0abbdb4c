#include "framework/SoundPlayer.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "framework/RandomUtils.h"
#include "framework/SoundManager.h"
#include <algorithm>

COMPONENT(SoundPlayer)
COMPONENT(SoundLooper)
COMPONENT(SoundSequencer)
COMPONENT(PageSound)

static void PlayOnce(Name path, Name tag, float volumeScale)
{
    if (SoundManager* manager = SoundManager::Instance())
        manager->PlayWithFilePath(path, tag, volumeScale, true);
}

Task<> SoundPlayer::Play(Ref<SoundPlayer> self)
{
    if (self->delaySecond > 0)
        co_await GameTime::Delay(self->delaySecond);
    if (self && !self->soundPathArray.empty() && self->soundTag != SoundManager::SoundVoice)
        PlayOnce(RandomUtils::PeekRandom(self->soundPathArray), self->soundTag, self->volumeScale);
}

void SoundPlayer::PlaySound(Name filePath) { PlayOnce(filePath, soundTag, 1); }

// The music of a place ends with it, and that of the place around it is heard again.
void SoundPlayer::OnDisabled()
{
    SoundManager* manager = soundTag == SoundManager::SoundTopBGM && !Loop::IsQuitting() ? SoundManager::ExistingInstance() : nullptr;
    if (!manager)
        return;
    manager->OffTopBgm();
    for (SoundPlayer* player : State<Scene>().FindAll<SoundPlayer>())
        if (player->Tag() == SoundManager::SoundBGM)
            return player->Play();
}

bool FromText(std::string_view text, SoundSequence& sequence)
{
    std::string_view parts[4];
    for (std::string_view& part : parts) {
        const std::size_t end = std::min(text.find(' '), text.size());
        part = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    sequence.soundPath = parts[0];
    if (!parts[3].empty())
        sequence.soundTag = parts[3];
    return (parts[1].empty() || FromText(parts[1], sequence.delaySecond)) && (parts[2].empty() || FromText(parts[2], sequence.volumeScale));
}

void SoundLooper::OnEnabled()
{
    currentLoopCount = 0;
    if (playOnEnable)
        Play();
}

void SoundLooper::Play()
{
    soundCTS.Renew();
    Run(soundCTS.Token());
}

LifeTask SoundLooper::Run(CancelToken token)
{
    if (delayBefore > 0 && co_await GameTime::Delay(delayBefore, token) == Wait::Cancelled)
        co_return;
    while (currentLoopCount < loopCount) {
        PlayOnce(soundSequence.soundPath, soundSequence.soundTag, soundSequence.volumeScale);
        currentLoopCount++;
        if (soundSequence.delaySecond > 0 && co_await GameTime::Delay(soundSequence.delaySecond, token) == Wait::Cancelled)
            co_return;
    }
}

void SoundSequencer::Play()
{
    soundCTS.Renew();
    Run(soundSequences, soundCTS.Token()).Forget();
}

Task<> SoundSequencer::Run(std::vector<SoundSequence> sequences, CancelToken token)
{
    for (const SoundSequence& sequence : sequences) {
        if (sequence.delaySecond > 0 && co_await GameTime::Delay(sequence.delaySecond, token) == Wait::Cancelled)
            co_return;
        PlayOnce(sequence.soundPath, sequence.soundTag, sequence.volumeScale);
    }
}

void PageSound::OnEnabled()
{
    SoundManager::Instance()->HushFight(true);
    if (music)
        SoundManager::Instance()->PlayBgmWithLocalId(music, SoundManager::SoundTopBGM);
}

void PageSound::OnDisabled()
{
    SoundManager* sounds = SoundManager::ExistingInstance();
    if (!sounds) // the program ends
        return;
    sounds->HushFight(false);
    if (!music)
        return;
    for (const PageSound* page : State<Scene>().FindAll<PageSound>())
        if (page != this && page->music) // opened below this one, or above
            return sounds->PlayBgmWithLocalId(page->music, SoundManager::SoundTopBGM);
    sounds->OffTopBgm();
}

#include "engine/audio/AudioOutput.h"
#include "engine/audio/SoundFormat.h"
#include "engine/audio/Takes.h"
#include "engine/audio/VorbisCheck.h"
#include "engine/core/Math.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <future>

namespace
{

constexpr int kVoices = 64;
// What is longer is music: decoded while it plays, not kept whole.
constexpr float kLongestEffect = 20;
// What is this short lives from its first milliseconds, and a late start would swallow them. Its samples are made in a
// moment, so they are waited for.
constexpr float kClick = 2;

int ToMixer(float volume) { return RoundToInt(Clamp01(volume) * MIX_MAX_VOLUME); }

struct FreeChunk
{
	void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
using ChunkPtr = std::unique_ptr<Mix_Chunk, FreeChunk>;

/// Samples of an effect, made by a thread of their own.
struct Samples
{
	std::future<ChunkPtr> work;
	ChunkPtr chunk;
	int takes = 1;
	int take = 0; // the next one

	bool AreReady(std::chrono::milliseconds patience)
	{
		if (work.valid() && work.wait_for(patience) == std::future_status::ready)
			chunk = work.get();
		return !work.valid();
	}
};

class EffectVoice : public AudioOutput::Voice
{
public:
	EffectVoice(AudioClipPtr clip, Samples& samples, float time, bool loops, float volume) : _clip(std::move(clip))
	{
		Mix_Chunk* whole = samples.chunk.get();
		const std::size_t length = whole->alen / kBytesPerSample / samples.takes * kBytesPerSample, first = length * samples.take;
		samples.take = (samples.take + 1) % samples.takes;
		const std::size_t skipped = std::min(static_cast<std::size_t>(time * kSoundRate) * kBytesPerSample, length);
		// A loop begins anew at the start, so only single sounds can begin in their middle.
		if ((skipped > 0 || samples.takes > 1) && !loops)
			_rest.reset(Mix_QuickLoad_RAW(whole->abuf + first + skipped, static_cast<Uint32>(length - skipped)));
		while (_channel < kVoices && Mix_Playing(_channel))
			++_channel;
		if (_channel == kVoices)
			return;
		owners[_channel] = this;
		SetVolume(volume);
		Mix_PlayChannel(_channel, _rest != nullptr ? _rest.get() : whole, loops ? -1 : 0);
	}
	~EffectVoice() override
	{
		if (IsOwner())
			Mix_HaltChannel(_channel);
	}
	void SetVolume(float volume) override
	{
		if (IsOwner())
			Mix_Volume(_channel, ToMixer(volume));
	}
	void SetPaused(bool paused) override
	{
		if (IsOwner())
			paused ? Mix_Pause(_channel) : Mix_Resume(_channel);
	}

private:
	// A sound that has ended leaves its channel to the next one, and must not touch it any more.
	bool IsOwner() const { return _channel < kVoices && owners[_channel] == this; }
	inline static EffectVoice* owners[kVoices] = {};

	AudioClipPtr _clip; // holds the samples
	ChunkPtr _rest;
	int _channel = 0;
};

class MusicVoice : public AudioOutput::Voice
{
public:
	MusicVoice(AudioClipPtr clip, bool& isBusy, float time, bool loops, float volume) : _clip(std::move(clip)), _isBusy(isBusy)
	{
		_isBusy = true;
		if (IsVorbisSound(_clip->File()))
			_music = Mix_LoadMUS_RW(SDL_RWFromConstMem(_clip->File().data(), static_cast<int>(_clip->File().size())), 1);
		SetVolume(volume);
		if (_music != nullptr && Mix_PlayMusic(_music, loops ? -1 : 0) == 0 && time > 0.1f)
			Mix_SetMusicPosition(std::fmod(time, _clip->Length()));
	}
	~MusicVoice() override
	{
		Mix_HaltMusic();
		if (_music != nullptr)
			Mix_FreeMusic(_music);
		_isBusy = false;
	}
	void SetVolume(float volume) override { Mix_VolumeMusic(ToMixer(volume)); }
	void SetPaused(bool paused) override { paused ? Mix_PauseMusic() : Mix_ResumeMusic(); }

private:
	AudioClipPtr _clip; // the music reads its file while it plays
	bool& _isBusy;
	Mix_Music* _music = nullptr;
};

class SoundCard : public AudioOutput
{
public:
	SoundCard() { SDL_AddEventWatch(&SoundCard::Watch, this); }
	~SoundCard() override
	{
		SDL_DelEventWatch(&SoundCard::Watch, this);
		Mix_CloseAudio();
		SDL_QuitSubSystem(SDL_INIT_AUDIO);
	}

	void Prepare(const AudioClipPtr& clip) override
	{
		if (clip->Length() > 0 && clip->Length() <= kLongestEffect)
			SamplesOf(clip);
	}

	std::unique_ptr<Voice> Start(const AudioClipPtr& clip, float time, bool loops, float volume) override
	{
		if (clip->File().empty())
			return nullptr;
		// There is one stream of music. A second long sound at the same time is decoded whole.
		if (clip->Length() > kLongestEffect && !_musicIsBusy)
			return std::make_unique<MusicVoice>(clip, _musicIsBusy, time, loops, volume);
		Samples& samples = SamplesOf(clip);
		if (!samples.AreReady(std::chrono::milliseconds(clip->Length() <= kClick ? 20 : 0)) || samples.chunk == nullptr)
			return nullptr;
		return std::make_unique<EffectVoice>(clip, samples, time, loops, volume);
	}

	bool TakeDeviceChange() override { return _deviceChanged.exchange(false); }

private:
	static int SDLCALL Watch(void* card, SDL_Event* event)
	{
		if (event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED)
			static_cast<SoundCard*>(card)->_deviceChanged = true;
		return 0;
	}

	static Samples& SamplesOf(const AudioClipPtr& clip)
	{
		if (clip->decoded == nullptr)
		{
			const auto samples = std::make_shared<Samples>();
			clip->decoded = samples;
			samples->takes = CountTakes(clip->File());
			// The clip holds the future, whose end waits for this thread: the file outlives it.
			samples->work = std::async(std::launch::async, [&file = clip->File()] {
				return ChunkPtr(!IsVorbisSound(file)
						? nullptr
						: Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1));
			});
		}
		return *static_cast<Samples*>(clip->decoded.get());
	}

	bool _musicIsBusy = false;
	std::atomic<bool> _deviceChanged = false; // told by another thread
};

} // namespace

static void IgnoreAlsa(const char* /*file*/, int /*line*/, const char* /*function*/, int /*error*/, const char* /*format*/, ...)
{
}

/// The library below SDL would fill the log with ten lines for a machine that simply has no card.
static void SilenceAlsa()
{
	// Never closed: SDL uses it from then on.
	if (void* library = dlopen("libasound.so.2", RTLD_NOW))
		if (const auto setHandler = reinterpret_cast<int (*)(decltype(&IgnoreAlsa))>(dlsym(library, "snd_lib_error_set_handler")))
			setHandler(&IgnoreAlsa);
}

std::unique_ptr<AudioOutput> OpenSoundCard()
{
	SilenceAlsa();
	if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
		return nullptr;
	if ((Mix_Init(MIX_INIT_OGG) & MIX_INIT_OGG) == 0 || Mix_OpenAudio(kSoundRate, AUDIO_S16SYS, 2, kSoundBuffer) != 0)
	{
		SDL_QuitSubSystem(SDL_INIT_AUDIO);
		return nullptr;
	}
	Mix_AllocateChannels(kVoices);
	return std::make_unique<SoundCard>();
}

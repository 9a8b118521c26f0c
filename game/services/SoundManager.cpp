/*
 * Plays music, effects and voices on one audio source for each channel, at the volumes the player
 * has chosen. Init makes the sources, and LoadTable has to succeed before sounds can be found by
 * number. A request loads its clip in the task of its channel, where a newer request ends the
 * older one; the clip then goes to the source that GetAudioSource picks. Music also has a fade-out
 * task and a number for the track to follow it, and both are dropped when other music starts
 * during the fade.
 */
#include "game/services/SoundManager.h"

#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/services/ContentPorts.h"
#include "game/state/GameInfo.h"

#include <sstream>

using enum eAudioMixerType;

static constexpr eAudioMixerType kEffects[] = { Master_SE_UI, Master_SE_Battle_Character, Master_SE_Battle_Ambience,
	Master_SE_Battle_Common };
static constexpr eSndType kSaved[] = { eSndType::BGM, eSndType::SE, eSndType::Voice, eSndType::Master };

// Whatever is neither Master_BGM nor Master_Voice counts as an effect. It is given keys of
// _sources here; a group such as Master_BGM_Battle would come out as SE.
static eSndType TypeOf(eAudioMixerType source)
{
	if (source == Master_BGM)
		return eSndType::BGM;
	return source == Master_Voice ? eSndType::Voice : eSndType::SE;
}

// Start --------------------------------------------------------------------------------------------------------------

SoundManager::SoundManager() = default;

SoundManager::~SoundManager() = default;

void SoundManager::Init()
{
	if (_isInit)
		return;
	_isInit = true;
	KeepAcrossScenes();
	// The order matters: InitMixer puts the sources into their groups and applies the user data to
	// them, so both have to be there.
	MakeSources();
	LoadUserSoundData();
	InitMixer();
	Audio& audio = GetWorld().Get<Audio>();
	audio.onOutputChanged = [&audio] { audio.ResetOutput(); };
}

void SoundManager::OnTeardown()
{
	// Without Init the handler was not set by this object, so it is left alone. Otherwise it goes,
	// as it must not be called after the teardown.
	if (_isInit)
		GetWorld().Get<Audio>().onOutputChanged = nullptr;
	MonoSingleton::OnTeardown();
}

void SoundManager::MakeSources()
{
	for (const eAudioMixerType type : { Master_BGM, Master_SE_UI, Master_SE_Battle_Character, Master_SE_Battle_Ambience,
			 Master_SE_Battle_Common, Master_Voice })
	{
		AudioSource& source = Owner().AddChild(std::string(EnumName(type))).Add<AudioSource>();
		// Only music loops from the start; PlayAmbience sets this for its own source.
		source.loop = type == Master_BGM;
		_sources[type] = &source;
	}
}

void SoundManager::LoadUserSoundData()
{
	using enum eSAVETYPE;
	FSaveData& saved = FSaveData::Instance();
	_userData[eSndType::NONE] = {};
	// A player without saved settings hears everything, at volume 1.
	_userData[eSndType::Master] = { saved.GetValueToBoolean(Sound_Master_Flag, true), saved.GetValueToFloat(Sound_Master, 1) };
	_userData[eSndType::BGM] = { saved.GetValueToBoolean(Sound_BGM_Flag, true), saved.GetValueToFloat(Sound_BGM, 1) };
	_userData[eSndType::SE] = { saved.GetValueToBoolean(Sound_SE_Flag, true), saved.GetValueToFloat(Sound_SE, 1) };
	_userData[eSndType::Voice] = { saved.GetValueToBoolean(Sound_Voice_Flag, true), saved.GetValueToFloat(Sound_Voice, 1) };
}

/// "Mixer/Master.txt" lists the groups, one path a line. Without it every sound is as loud as its source.
void SoundManager::InitMixer()
{
	const std::optional<std::string> paths = GetWorld().Get<Assets>().ReadFile("Mixer/Master.txt");
	if (!paths)
		return;
	Audio& audio = GetWorld().Get<Audio>();
	std::istringstream lines(*paths);
	for (std::string path; std::getline(lines, path);)
		audio.MakeGroup(path);
	// Counts through the enum, so every type with a group must lie between Master and
	// Master_Voice, without gaps in the values.
	for (int i = static_cast<int>(Master); i <= static_cast<int>(Master_Voice); i++)
	{
		const auto type = static_cast<eAudioMixerType>(i);
		// The name of the type gives the path of the group: Master_SE_Battle_Common becomes
		// "Master/SE/Battle/Common". A type whose group is not listed gets no entry, and
		// GetAudioMixer then answers null.
		if (AudioGroup* group = audio.FindGroup(Replace(std::string(EnumName(type)), "_", "/")))
			_groups[type] = group;
	}
	for (const auto& [type, source] : _sources)
		source->SetGroup(GetAudioMixer(type));
	for (const eSndType type : kSaved)
		SetDefaultAudioVolume(type);
}

Task SoundManager::LoadTable()
{
	// Loaded once. If the bundle or the file is missing, the table stays empty and the next call
	// tries again.
	if (_table)
		co_return;
	const auto bundle = co_await ResourceMgr::Instance().OpenBundle("system");
	if (bundle && bundle->Has("sound.asset"))
		_table = MakeTable<SoundTable>(bundle->Read("sound.asset"), "sound.asset");
}

// Volumes ------------------------------------------------------------------------------------------------------------

void SoundManager::SetAudioVolume(eSndType type, float volume, bool isSndOn)
{
	const auto data = _userData.find(type);
	if (data == _userData.end())
		return;
	data->second = { isSndOn, volume };
	// Brings the new values to the sources. Nothing is written to FSaveData here.
	SetSaveAudioSoundData(type);
}

void SoundManager::Apply(eAudioMixerType which, eSndType type)
{
	const auto source = _sources.find(which);
	if (source == _sources.end())
		return;
	// The two volumes are multiplied: music at 0.5 under a master of 0.8 plays at 0.4.
	const sUserSoundData& master = _userData[eSndType::Master];
	const sUserSoundData& own = _userData[TypeOf(which)];
	if (which != Master_BGM || !_fadeOut.IsRunning()) // music that is going stays on its way out
		source->second->FadeTo(own.volume * master.volume, 0);
	source->second->mute = !own.isSndOn || (type == eSndType::Master && !master.isSndOn);
}

void SoundManager::SetSaveAudioSoundData(eSndType type)
{
	// A change of Master reaches every source, a change of SE the four sources for effects, and
	// one of BGM or Voice a single source.
	for (const auto& [source, unused] : _sources)
		if (type == eSndType::Master || type == TypeOf(source))
			Apply(source, type);
}

float SoundManager::GetVolume(eSndType type) const
{
	// A type that is off or has no entry counts as 0, so either factor can silence the result.
	const auto loudness = [this](eSndType of) {
		const auto data = _userData.find(of);
		return data != _userData.end() && data->second.isSndOn ? data->second.volume : 0;
	};
	return loudness(eSndType::Master) * loudness(type);
}

void SoundManager::SetDefaultAudioVolume(eSndType type)
{
	const auto data = _userData.find(type);
	if (data == _userData.end())
		return;
	// Sets the values that are there already, so that they reach the sources.
	SetAudioVolume(type, data->second.volume, data->second.isSndOn);
	const Config& config = Application::Instance().ConfigData;
	const std::map<eSndType, float> ceilings = { { eSndType::Master, config._masterMaxVolume },
		{ eSndType::BGM, config._bgmMaxVolume }, { eSndType::SE, config._seMaxVolume },
		{ eSndType::Voice, config._voiceMaxVolume } };
	// The ceiling from the config acts on the mixer, in decibels, apart from the player's volume,
	// which acts on the sources.
	if (const auto ceiling = ceilings.find(type); ceiling != ceilings.end())
		GetWorld().Get<Audio>().SetDecibels(EnumName(type), ceiling->second);
}

// Ways to be heard ---------------------------------------------------------------------------------------------------

eAudioMixerType SoundManager::GetPathToMixerType(std::string_view path, eAudioMixerType baseMixerType)
{
	// The first of these folders found anywhere in the path decides: "Sound/Battle/Common/Hit.wav"
	// gives Master_SE_Battle_Common. A path with none of them keeps the base type.
	static constexpr std::pair<std::string_view, eAudioMixerType> kFolders[] = {
		{ "Battle/Character/", Master_SE_Battle_Character },
		{ "Battle/Ambience/", Master_SE_Battle_Ambience },
		{ "Battle/Common/", Master_SE_Battle_Common },
		{ "Fx/Voice/", Master_Voice },
	};
	for (const auto& [folder, type] : kFolders)
		if (path.find(folder) != std::string_view::npos)
			return type;
	return baseMixerType;
}

AudioGroup* SoundManager::GetAudioMixer(eAudioMixerType type) const
{
	const auto group = _groups.find(type);
	return group != _groups.end() ? group->second : nullptr;
}

// Two choices are made here: `place` is the source that plays, `mixerType` the group it plays
// through. Music for Master_BGM_Battle plays on the source Master_BGM, but through the battle
// group.
AudioSource* SoundManager::GetAudioSource(eSndType sndType, eAudioMixerType mixerType)
{
	eAudioMixerType place = NONE;
	if (sndType == eSndType::Voice)
		place = mixerType = Master_Voice;
	else if (sndType == eSndType::BGM)
	{
		place = Master_BGM;
		mixerType = mixerType == NONE ? Master_BGM : mixerType;
	}
	else if (sndType == eSndType::SE)
	{
		mixerType = mixerType == NONE ? Master_SE_UI : mixerType;
		// An effect may play on any source that exists, so one with the type Master_Voice plays on
		// that of the voices. A type without a source goes to Master_SE_UI.
		place = _sources.contains(mixerType) ? mixerType : Master_SE_UI;
	}
	// Master and NONE leave the place at NONE, which has no source, and before Init there are no
	// sources at all. Callers have to expect null.
	const auto source = _sources.find(place);
	if (source == _sources.end())
		return nullptr;
	source->second->SetGroup(GetAudioMixer(mixerType));
	return source->second;
}

// Sounds -------------------------------------------------------------------------------------------------------------

static Task LoadClip(std::string path, std::function<void(const AudioClipPtr&)> loaded)
{
	auto clip = co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(path, Application::Instance().ResType());
	// Built-in assets are named without an ending: "Sound/UI/Click.wav" is looked up as
	// "Sound/UI/Click".
	if (!clip) // the sounds of buttons also come with the game, for the time before the patch
		clip = ResourceMgr::Instance().LoadResourceFromCache<AudioClip>(path.substr(0, path.rfind('.')));
	// The callback runs only with a clip, so those who pass one need not check for null.
	if (clip)
		loaded(clip);
	else
		Log::Error("There is no sound '" + path + "'.");
}

void SoundManager::LoadAudioClip(std::string path, eAudioMixerType channel, std::function<void(const AudioClipPtr&)> loaded)
{
	// The channel only chooses the task. A load that is replaced here never calls its callback.
	_loads[channel].Start(LoadClip(std::move(path), std::move(loaded)));
}

void SoundManager::AddAudioClipDic(const std::string& name, const std::string& path, eAudioMixerType baseMixerType)
{
	const eAudioMixerType type = GetPathToMixerType(path, baseMixerType);
	// The first path given for a name stays; a second call with that name loads nothing. The entry
	// is there at once, with its clip still empty until the load is done.
	if (_named.try_emplace(name, sSoundInfo{ name, nullptr, type }).second)
		// Not on a channel: a figure names all its sounds in one frame, and each load there ends the one before.
		StartTask(LoadClip(path, [this, name](const AudioClipPtr& clip) { _named[name].clip = clip; }));
}

void SoundManager::PlaySnd(eSndType soundType, std::string_view name)
{
	// A sound that is still loading has no clip yet, and the call below then plays nothing.
	if (const auto sound = _named.find(name); sound != _named.end())
		PlaySnd(soundType, sound->second.clip, sound->second.mixerType);
}

void SoundManager::PlaySnd(eSndType soundType, const AudioClipPtr& clip, eAudioMixerType mixerType, float delay)
{
	AudioSource* source = clip ? GetAudioSource(soundType, mixerType) : nullptr;
	if (!source)
		return;
	if (delay <= 0)
	{
		source->PlayOnce(clip);
		return;
	}
	// The lambda captures nothing and takes all it needs as parameters. The coroutine keeps those
	// across the wait, while captures would be gone with the lambda at the end of this statement.
	StartTask([](AudioSource& source, AudioClipPtr clip, float delay) -> Task {
		co_await Seconds(delay);
		source.PlayOnce(std::move(clip));
	}(*source, clip, delay));
}

const SoundRow* SoundManager::FindSound(int tid) const
{
	// A number of 0 or less means no sound and is passed over silently; a positive one that the
	// table lacks is logged.
	if (!_table || tid <= 0) // the title's windows open before the table is there
		return nullptr;
	const SoundRow* sound = _table->FindSound(tid);
	if (!sound)
		Log::Error("There is no sound " + std::to_string(tid) + " in the sound table.");
	return sound;
}

void SoundManager::PlayUISnd(int tid)
{
	const SoundRow* sound = FindSound(tid);
	if (!sound)
		return;
	const std::string path = "Sound/" + sound->Path.Str();
	// Every sound of the interface loads on this channel, whatever type its path gives. If a
	// second is asked for while the first still loads, only the second is heard.
	LoadAudioClip(path, Master_SE_UI,
		[this, type = GetPathToMixerType(path, Master_SE_UI)](const AudioClipPtr& clip) { PlaySnd(eSndType::SE, clip, type); });
}

void SoundManager::StopSnd(eSndType sndType, eAudioMixerType mixerType)
{
	if (AudioSource* source = GetAudioSource(sndType, mixerType))
		source->Stop();
}

void SoundManager::PlayAmbience(const std::string& address)
{
	if (address == _ambience)
		return;
	// Noted before the clip is there, so that asking again during the load does not start it anew.
	_ambience = address;
	// With an empty address no new load would replace an older one, and its sound would start
	// after the stop.
	_loads[Master_SE_Battle_Ambience].Cancel();
	StopSnd(eSndType::SE, Master_SE_Battle_Ambience);
	if (address.empty())
		return;
	LoadAudioClip(address, Master_SE_Battle_Ambience, [this](const AudioClipPtr& clip) {
		AudioSource* source = GetAudioSource(eSndType::SE, Master_SE_Battle_Ambience);
		if (source == nullptr)
			return;
		source->SetClip(clip);
		source->loop = true;
		source->Play();
	});
}

// Music --------------------------------------------------------------------------------------------------------------

void SoundManager::StartMusic(const AudioClipPtr& clip, eAudioMixerType group, float fadeIn)
{
	AudioSource* source = GetAudioSource(eSndType::BGM, group);
	if (!source)
		return;
	// Must come before the new fade: FadeOutMusic waits until the source no longer fades, so it
	// would take the end of this fade-in for its own and start the track that was to follow.
	InterruptFadeOut();
	source->SetClip(clip);
	source->loop = true;
	// The music rises from silence to the product of the master and music volumes, which is 0 if
	// either is off.
	source->volume = 0;
	source->FadeTo(GetVolume(eSndType::BGM), fadeIn);
	source->Play();
}

void SoundManager::PlayUIBgmByTIDFadeIn(int tid, float duration)
{
	const SoundRow* sound = FindSound(tid);
	// The track that is playing goes on without a restart.
	if (!sound || tid == _bgmID)
		return;
	LoadAudioClip("Sound/" + sound->Path.Str(), Master_BGM, [this, tid, duration](const AudioClipPtr& clip) {
		StartMusic(clip, Master_BGM_UI, duration);
		// Set once the music has been started, so a failed load leaves the old number.
		_bgmID = tid;
	});
}

void SoundManager::PlayBattleBgm(const std::string& path, bool isFadeIn)
{
	const float seconds = isFadeIn ? GameInfo::Instance().GameConfig.BGM_Play_FadeIn_Time : 0;
	// Battle music shares its channel with the music of the interface, so the later of two
	// requests is the one that plays.
	LoadAudioClip(
		"Sound/" + path, Master_BGM, [this, seconds](const AudioClipPtr& clip) { StartMusic(clip, Master_BGM_Battle, seconds); });
}

void SoundManager::StopBgm(bool isFadeOut)
{
	// With the number forgotten, the same track can be started again after the stop.
	_bgmID = 0;
	// The fade needs the source that Init makes. Without it the plain stop below is used, which
	// copes with a missing source.
	if (isFadeOut && _isInit)
	{
		_fadeOut.Start(FadeOutMusic());
		return;
	}
	InterruptFadeOut();
	StopSnd(eSndType::BGM, NONE);
}

/// The music that was to follow this fade-out must not follow a later, unrelated one.
void SoundManager::InterruptFadeOut()
{
	// A number noted while no fade-out is running stays, as it waits for the next one.
	if (_fadeOut.IsRunning())
		_nextBGMTID = 0;
	_fadeOut.Cancel();
}

Task SoundManager::FadeOutMusic()
{
	AudioSource& music = *_sources[Master_BGM];
	music.FadeOut(GameInfo::Instance().GameConfig.BGM_Stop_FadeOut_Time);
	co_await Until([&music] { return !music.IsFading(); });
	if (_nextBGMTID <= 0)
		co_return;
	// Both values are taken and cleared together, so that a later fade-out does not start this
	// track again.
	const int next = std::exchange(_nextBGMTID, 0);
	PlayUIBgmByTIDFadeIn(next, std::exchange(_nextBGMFadeIn, false) ? GameInfo::Instance().GameConfig.BGM_Play_FadeIn_Time : 0);
}

void SoundManager::PauseBgm()
{
	// Before Init the map has no such entry, and the access would yield a null pointer.
	if (_isInit)
		_sources[Master_BGM]->Pause();
}

void SoundManager::ResumeBgm()
{
	if (_isInit)
		_sources[Master_BGM]->Resume();
}

void SoundManager::RegisFadeOutAftertNextBGM(int tid, bool isFadeIn)
{
	// Only noted here: FadeOutMusic plays it when the fade is over. A second call replaces the
	// first, and 0 lets nothing follow.
	_nextBGMTID = tid;
	_nextBGMFadeIn = isFadeIn;
}

void SoundManager::OnLeaveScene(eSceneType next)
{
	// Cleared before the fade-out starts, which would otherwise play the track meant for the old
	// scene. On the way to the title the music itself goes on.
	_nextBGMTID = 0;
	if (next != eSceneType::Title)
		StopBgm(true);
}

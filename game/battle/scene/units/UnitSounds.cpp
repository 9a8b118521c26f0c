/*
 * Collects the sounds of a unit's animation states from the client table and plays those that
 * match a given state. Nothing sounds until SetCommonSound has filled the list, and the order in
 * which it adds rows decides which of them replace others.
 */
#include "game/battle/scene/units/UnitSounds.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

void UnitSounds::SetCommonSound()
{
	_commonSound.clear();
	const auto& rows = GameInfo::Instance().GameClientTable->AniSounds;
	for (const AniSoundRow& row : rows)
		if (row.TableID == 0)
			AddCommonSoundClip(row);
	// A separate pass, so that the unit's own rows follow the common ones however the table is
	// sorted.
	for (const AniSoundRow& row : rows)
		if (row.TableID != 0 && row.TableID == _unit.TableId && (row.IsBoss != 0) == _unit.IsBoss)
			AddCommonSoundClip(row);
}

void UnitSounds::AddCommonSoundClip(const AniSoundRow& row)
{
	eAnimation aniType = eAnimation::None;
	if (!TryEnumFromName(row.eAnimation.Str(), aniType))
		return;
	const std::string path = "Sound/" + row.Sound.Str();
	const AudioClipPtr clip = ResourceMgr::Instance().LoadAsset<AudioClip>(path, Application::Instance().ResType());
	if (clip == nullptr)
		Log::Error("There is no sound '" + path + "'.");
	// Drops only earlier replacing sounds of this state. Plain sounds stay, and play together with
	// the new one.
	if (row.IsChange != 0)
		std::erase_if(_commonSound, [&](const sUnitSound& sound) { return sound.aniType == aniType && sound.change; });
	_commonSound.push_back({ aniType, clip, static_cast<eSndType>(row.SndType), row.IsChange != 0, row.Delay });
}

void UnitSounds::PlayCommonSound(eAnimation aniType) const
{
	for (const sUnitSound& sound : _commonSound)
		if (sound.aniType == aniType && !(sound.change && _unit.GetAniEvent()->IsAniSoundEff(aniType)))
			_unit.PlayAniSound(sound.sndType, sound.clip, sound.delay, eAudioMixerType::Master_SE_Battle_Common);
}

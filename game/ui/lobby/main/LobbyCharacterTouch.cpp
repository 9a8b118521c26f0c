/*
 * Lets the pupils in the lobby react to a touch with a movement, a smile and a spoken line. A
 * press that misses the UI casts a ray, and the unit it hits starts two independent tasks: a
 * reaction, of which every unit has its own slot, and a voice, which all units share. So several
 * pupils can move at once, but a new speaker silences the one before. Cancelling a task skips its
 * ending, so the two Stop methods do that clean-up themselves.
 */
#include "game/ui/lobby/main/LobbyCharacterTouch.h"

#include "engine/device/Input.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/characters/model/DravixUnit.h"
#include "game/characters/model/FaceController.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/main/MainRules.h"

static eAnimation IdleOf(int unitId)
{
	const LobbyUIManager* lobby = LobbyUIManager::Instance();
	return lobby ? lobby->GetDefaultModelAnim(unitId) : eAnimation::LobbyIdle01;
}

// Null if the unit is gone or has no animation events or face; callers have to test it.
static FaceController* FaceOf(const Ref<DravixUnit>& unit)
{
	return unit && unit->GetAniEvent() ? unit->GetAniEvent()->AniFace() : nullptr;
}

void LobbyCharacterTouch::OnFrame()
{
	if (_speaker && !_speaker->Owner().IsActive()) // another place was chosen, or another pupil for this one
		StopCharacterVoice();
	if (const Input& input = GetWorld().Get<Input>(); input.PointerWentDown())
		CheckRayCastLobbyCharacter(input.PointerPosition());
}

void LobbyCharacterTouch::OnDeactivated()
{
	if (GetWorld().IsQuitting())
		return;
	StopCharacterVoice();
	StopCharacterAnim();
}

void LobbyCharacterTouch::CheckRayCastLobbyCharacter(const Vec2& pixel)
{
	const Camera* camera = Camera::FindMain(GetWorld());
	const UIEvents& events = GetWorld().Get<UIEvents>();
	if (!camera || events.IsBlocked() || events.IsOverUI(pixel))
		return;
	const ViewRay ray = camera->RayThroughScreen(pixel);
	// The mask holds a single layer: number 3, say, would give 1 << 3 = 8. Objects on other layers
	// neither react nor block the ray.
	const auto hit = GetWorld().Get<Physics>().Cast({ ray.origin, ray.direction }, 1u << static_cast<int>(eLayer::Player));
	if (DravixUnit* unit = hit ? hit->Hit().Find<DravixUnit>() : nullptr)
		PlayCharacterAnim(*unit);
}

// Reactions ----------------------------------------------------------------------------------------------------------

void LobbyCharacterTouch::PlayCharacterAnim(DravixUnit& unit)
{
	// The first touch of a unit creates its slot. While its reaction runs, further touches are
	// ignored, the line included; a sleeper has no reaction, so every touch starts the murmur
	// again.
	TaskSlot& reaction = _reactions[unit.TableId];
	if (reaction.IsRunning() || !unit.GetAniEvent())
		return;
	PlayCharacterVoice(unit, kAnyTouchLine);
	if (const eAnimation idle = IdleOf(unit.TableId); idle != eAnimation::Sleep) // a sleeper only murmurs
		reaction.Start(React(unit, GetTouchReaction(GameInfo::Instance(), unit.TableId, idle)));
}

/// The idle is looked up at the end: the player may have changed it, or taken the unit off, meanwhile.
static void ReturnToIdle(const DravixUnit* unit)
{
	if (unit && unit->Owner().IsActive())
		unit->GetAniEvent()->PlayAni(IdleOf(unit->TableId));
}

Task LobbyCharacterTouch::React(Ref<DravixUnit> unit, eAnimation reaction)
{
	if (FaceController* face = FaceOf(unit))
		face->Smile();
	// PlayAni returns the time to wait. The unit may be gone afterwards, which ReturnToIdle
	// accepts as null.
	co_await RealSeconds(unit->GetAniEvent()->PlayAni(reaction));
	ReturnToIdle(unit.Get());
}

void LobbyCharacterTouch::StopCharacterAnim()
{
	const LobbyUIManager* lobby = LobbyUIManager::Instance();
	for (auto& [unitId, reaction] : _reactions)
		if (reaction.IsRunning())
		{
			// Cancelled before the idle is played, so that the reaction cannot resume over it. The
			// unit is looked up by id and may no longer be there.
			reaction.Cancel();
			ReturnToIdle(lobby ? lobby->FindModel(unitId) : nullptr);
		}
}

// Lines --------------------------------------------------------------------------------------------------------------

void LobbyCharacterTouch::PlayCharacterVoice(DravixUnit& unit, int playNum)
{
	// Has to come before `_speaker` changes, because it closes the mouth of the old speaker.
	StopCharacterVoice();
	_speaker = unit;
	_voice.Start(Speak(unit, playNum));
}

void LobbyCharacterTouch::StopCharacterVoice()
{
	if (!_voice.IsRunning())
		return;
	_voice.Cancel();
	SoundManager::Instance().StopSnd(eSndType::Voice, eAudioMixerType::Master_Voice);
	kCharTalkUnit->Hide();
	if (FaceController* face = FaceOf(_speaker))
		face->Talk(0);
}

LobbyCharacterTouch::Line LobbyCharacterTouch::DrawLine(int unitId, int playNum) const
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<Line> lines;
	// A greeting asks for one numbered line, a touch for the whole range from kFirstTouchLine to
	// kLastTouchLine. A New Year wish replaces the greeting outright, while topical lines join the
	// draw in both cases.
	const bool isGreeting = playNum != kAnyTouchLine;
	if (const std::string wish = isGreeting ? TakeNewYearLine(info, unitId) : ""; !wish.empty())
		return { wish, playNum };
	for (int line = isGreeting ? playNum : kFirstTouchLine; line <= (isGreeting ? playNum : kLastTouchLine); line++)
		lines.emplace_back(Format("lobby_Touch_{0}_{1}", unitId, line), line);
	for (const std::string& topical : GetTopicalLines(info, unitId)) // voices have no words, so any will do
		lines.emplace_back(topical, info.Random.IntInclusive(kFirstTouchLine, kLastTouchLine));
	// A single candidate stays even if it repeats the last line, since the draw below needs at
	// least one.
	if (lines.size() > 1)
		std::erase_if(lines, [this](const Line& line) { return line.text == _lastLine; });
	return lines[static_cast<size_t>(info.Random.IntInclusive(0, static_cast<int>(lines.size()) - 1))];
}

/// Head and chest of each pupil, in pixels.
static std::vector<Rect> FindBusts(const LobbyUIManager& lobby, const Camera& camera)
{
	constexpr float kHead = 0.15f, kChest = 0.45f; // metres above and below the bone
	std::vector<Rect> busts;
	for (const LobbyUnitPosData& place : lobby.GetCurrentThemaData().PosList)
	{
		const DravixUnit* unit = lobby.FindModel(place.TID);
		const Object* head = unit && unit->Owner().IsActive() ? unit->GetBoneByName("Bip001 Head") : nullptr;
		if (!head)
			continue;
		// The height is 0.15 + 0.45 = 0.6 metres as seen on screen, so a nearer pupil gets a
		// larger box. With the top at y 900 and the lower point at 700, it is 200 high, 100 wide
		// and centred on the head.
		const Vec3 top = camera.WorldToScreen(head->Position() + Vec3(0, kHead, 0));
		const float height = top.y - camera.WorldToScreen(head->Position() - Vec3(0, kChest, 0)).y;
		busts.push_back({ top.x - height / 4, top.y - height, height / 2, height });
	}
	return busts;
}

/// Whoever naps has his face where others have their legs.
void LobbyCharacterTouch::MoveBoxOffPupils()
{
	static const Vec3 kPlaces[] = { { 252, 202, 0 }, { 556, 202, 0 }, { 300, 540, 0 } }; // from the corner of the screen
	const LobbyUIManager* lobby = LobbyUIManager::Instance();
	const Camera* camera = Camera::FindMain(GetWorld());
	// Without a lobby or a camera the list is empty, and the first place is taken.
	const std::vector<Rect> busts = lobby && camera ? FindBusts(*lobby, *camera) : std::vector<Rect>();
	const Widget& paper = *kCharTalkUnit->Owner().FindBelow("Paper")->Find<Widget>();
	for (const Vec3& place : kPlaces)
	{
		// The box is really moved before it is measured, as its pixels depend on where it stands.
		kCharTalkUnit->Owner().SetLocalPosition(place);
		const Rect box = GetWorld().Get<UIEvents>().PixelsOf(paper);
		if (std::ranges::none_of(busts, [&box](const Rect& bust) { return box.Overlaps(bust); }))
			return;
	}
	// Every place covers someone, so the first is used after all.
	kCharTalkUnit->Owner().SetLocalPosition(kPlaces[0]);
}

Task LobbyCharacterTouch::Speak(Ref<DravixUnit> unit, int playNum)
{
	const UnitRow& row = *unit->UnitTableData();
	std::string key = "lobby_Touch_Sleep";
	float audioLength = 0;
	if (IdleOf(row.ID) != eAnimation::Sleep)
	{
		const Line line = DrawLine(row.ID, playNum);
		// Remembered for the next draw. The sleeper's murmur is not drawn and leaves it alone.
		_lastLine = key = line.text;
		const std::string address = Format("Sound/Fx/Voice/{0}/{1}_lobby_greeting{2}.ogg", row.Icon, row.ID, line.voice);
		const AudioClipPtr clip =
			co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(address, Application::Instance().ResType());
		// If the clip cannot be loaded, the line is still shown, with a length of 0.
		if (clip)
		{
			audioLength = clip->Length();
			SoundManager::Instance().PlaySnd(eSndType::Voice, clip, eAudioMixerType::Master_Voice);
		}
	}
	if (FaceController* face = FaceOf(unit))
		face->Talk(audioLength);
	// The setting hides only the box; the voice plays either way. Until the player has chosen, the
	// box is shown.
	if (FSaveData::Instance().GetValueToBoolean(eSAVETYPE::LOBBY_DIALOGUE, true))
	{
		MoveBoxOffPupils();
		kCharTalkUnit->Show(row.Name, key, audioLength);
	}
	const GameConfig& config = GameInfo::Instance().GameConfig;
	// With a 3 second clip, an extra time of 1 and a minimum of 5, the wait is max(3 + 1, 5) = 5
	// seconds. The minimum leaves time to read lines with a short clip or none.
	co_await RealSeconds(std::max(audioLength + config.LobbyCharVoiceTime, config.LobbyCharMinVoiceTime));
	kCharTalkUnit->Hide();
}

/*
 * Prepares the timelines that show what a summon has drawn. The gate directors read the rewards
 * from GameInfo in Init, rewind the timeline and mute the track groups that do not fit the best
 * rarity. For units, a closed and an opened effect per card are kept at the same index in two
 * lists, which the frame methods swap and test for taps until DeleteUnit destroys them. The
 * introduction directors hold the first frame, and for a unit Play then starts its animation and
 * voice beside the timeline.
 */
#include "game/ui/summon/GachaDirectors.h"

#include "engine/device/Input.h"
#include "game/base/Application.h"
#include "game/characters/model/DravixUnit.h"
#include "game/rules/SummonRules.h"
#include "game/screens/FSound.h"
#include "game/services/ResourceMgr.h"

using enum eRarityType;

// The gates ----------------------------------------------------------------------------------------------------------

void GateDirector::SetGachaDivision(eRarityType highGrade) const
{
	// Without a grade the mutes stay as they are, which is how a single card passes through here.
	if (highGrade == NONE || Player() == nullptr)
		return;
	// The poster is drawn by chance, with no regard to the grade. One of three groups plays, and
	// the Highest group stays muted.
	const int poster = GameInfo::Instance().Random.IntInclusive(1, 3);
	const bool isLegend = highGrade == Rarity_Legend;
	const std::pair<const char*, bool> groups[] = {
		{ "Grade_SpeedLightning/High", isLegend },
		{ "Grade_SpeedLightning/Middle", highGrade == Rarity_Epic },
		{ "Grade_SpeedLightning/Low", highGrade == Rarity_Rare },
		{ "Grade_WantedPoster/Highest", false },
		{ "Grade_WantedPoster/High", poster == 3 },
		{ "Grade_WantedPoster/Medium", poster == 2 },
		{ "Grade_WantedPoster/Low", poster == 1 },
		{ "Grade_BrokenGlass/High", isLegend },
		{ "Grade_BrokenGlass/Low", !isLegend },
		{ "Grade_Moon/High", isLegend },
		{ "Grade_Moon/Low", !isLegend },
	};
	// Every group is written, muted or not, so nothing remains from an earlier summon.
	for (const auto& [group, plays] : groups)
		Player()->SetMuted(group, !plays);
}

void GateDirector::Rewind() const
{
	if (Player() == nullptr)
		return;
	// Stopping alone would leave visible what the timeline had switched on, so the objects of its
	// activation tracks are hidden by hand.
	Player()->Stop();
	for (const TimelinePlayer::Output& output : Player()->Outputs())
		if (output.kind == "activation" && output.object != nullptr)
			output.object->SetActive(false);
}

namespace
{
struct CardLook
{
	std::string effect, openEffect;
	int sound;
};

CardLook LookOf(eRarityType rarity)
{
	const std::string stem = "Director/Gacha/FX/Prefabs/FX_Gacha_";
	const auto look = [&](const char* name, int sound) {
		return CardLook{ stem + name + ".prefab", stem + name + "_Bottom.prefab", sound };
	};
	// Rarities other than Legend and Epic get the Rare look. For Legend the names end in
	// FX_Gacha_Legend.prefab and FX_Gacha_Legend_Bottom.prefab.
	return rarity == Rarity_Legend ? look("Legend", 65) : rarity == Rarity_Epic ? look("Epic", 64) : look("Rare", 63);
}
} // namespace

Task UnitGachaDirector::Init()
{
	const Ref<UnitGachaDirector> self = this;
	co_await Director::Init();
	for (const eRarityType rarity : { Rarity_Rare, Rarity_Epic, Rarity_Legend })
	{
		// The effects are loaded on the first run only. PlaceEffects creates them without waiting,
		// so they have to be loaded before that.
		if (_isLoaded)
			break;
		const CardLook look = LookOf(rarity);
		co_await ResourceMgr::Instance().LoadAssetAsync<Template>(look.effect, Application::Instance().ResType());
		co_await ResourceMgr::Instance().LoadAssetAsync<Template>(look.openEffect, Application::Instance().ResType());
		// The director may have been destroyed during the loading, so its members must not be
		// touched before this test.
		if (!self)
			co_return;
	}
	_isLoaded = true;
	// The present lens counts as already fitted, so OnLateFrame leaves it alone until the timeline
	// changes it.
	_writtenFieldOfView = kGachaCamera->fieldOfView;
	_tappedCard.reset();
	// Cards of the last summon go before new ones are placed, as the lists are only appended to.
	DeleteUnit();
	Rewind();
	SetGachaDivision(LoadUnits());
}

eRarityType UnitGachaDirector::LoadUnits()
{
	const GameInfo& info = GameInfo::Instance();
	const int spawners = static_cast<int>(kSpawnerList.size());
	// A single card appears at a spawner picked by chance; a full summon fills them from the first
	// on.
	int spawner = kIsOnce && spawners > 0 ? info.Random.IntInclusive(0, spawners - 1) : 0;
	const auto count =
		static_cast<int>(std::ranges::count(info.PortalResultData.RewardList, eREWARDTYPE::UNIT, &RewardData::Type));
	// Fewer than ten stand in the middle.
	const auto offsetOf = [this, count](int card) {
		constexpr int kColumns = 5, kRows = 2;
		// Dividing and multiplying by 5 gives the first card of the row. With 7 cards, card 6 is
		// in a row of 2 and moves by 1.5 steps, while cards 0 to 4 stay. With 5 or fewer there is
		// one row, which moves by half a step in height.
		const int inRow = std::min(count - card / kColumns * kColumns, kColumns), rows = count > kColumns ? kRows : 1;
		return Vec3(cardStep.x * static_cast<float>(kColumns - inRow), cardStep.y * static_cast<float>(kRows - rows), 0) / 2.0f;
	};
	eRarityType highGrade = NONE;
	for (const RewardData& reward : info.PortalResultData.RewardList)
	{
		if (reward.Type == eREWARDTYPE::UNIT)
		{
			const UnitRow* unit = info.GameTable->FindUnit(reward.Index);
			if (unit == nullptr || spawner >= spawners)
				break;
			PlaceEffects(*kSpawnerList[static_cast<size_t>(spawner)], unit->Rarity, offsetOf(spawner));
			spawner++;
			highGrade = std::max(highGrade, unit->Rarity);
		}
		// One reward is looked at here, and NONE leaves the timeline's groups untouched.
		if (kIsOnce)
			return NONE;
	}
	return highGrade;
}

// Appends one entry to each list, even if creating an effect failed, so that an index means the
// same card in both.
void UnitGachaDirector::PlaceEffects(Object& spawner, eRarityType rarity, const Vec3& offset)
{
	const auto create = [&](const std::string& address, bool isShown) {
		Object* effect = ResourceMgr::Instance().CreateAsset(address, Application::Instance().ResType(), &spawner);
		if (effect != nullptr)
		{
			// The reset comes first, since it would wipe out the offset.
			effect->ResetLocalPose();
			effect->SetLocalPosition(offset);
			effect->SetActive(isShown);
			ChangeLayer(*effect, eLayer::Player);
		}
		return Ref<Object>(effect);
	};
	const CardLook look = LookOf(rarity);
	_effectList.push_back(create(look.effect, true));
	_openEffectList.push_back(create(look.openEffect, false));
	// The sound component is reused when the spawner has one from an earlier run, and its key is
	// overwritten.
	spawner.GetOrAdd<FSound>().kKey = look.sound;
}

Task UnitGachaDirector::EndDirector()
{
	const auto isAtEndFrame = [this] {
		// An EndFrame of 0 or less switches this off. Otherwise time times frame rate is compared:
		// at 60 frames per second, an EndFrame of 300 is reached after 5 seconds.
		return EndFrame > 0 && Player() != nullptr && Player()->GetTimeline() &&
			GetTime() * Player()->GetTimeline()->frameRate >= EndFrame;
	};
	// Whichever comes first ends the show, the director's own end or the chosen frame.
	co_await First(Director::EndDirector(), Until(isAtEndFrame));
	End();
}

static bool IsCardAt(const Camera& camera, const Object& card, const Vec2& pixel)
{
	// Half the width and height of a card in its own space. Two opposite corners are projected and
	// the pixel has to lie strictly between them, which suits a card that stands upright on the
	// screen.
	const Vec3 corner(0.63f, 0.95f, 0);
	const Vec3 least = camera.WorldToScreen(card.ToWorld(-corner)), most = camera.WorldToScreen(card.ToWorld(corner));
	return pixel.x > least.x && pixel.x < most.x && pixel.y > least.y && pixel.y < most.y;
}

void UnitGachaDirector::OnFrame()
{
	Director::OnFrame();
	const Input& input = GetWorld().Get<Input>();
	// Looks for a card on the frame of the press only, and only among opened ones. If two overlap,
	// the later one is kept.
	for (size_t i = 0; i < _openEffectList.size() && input.PointerWentDown(); i++)
		if (_openEffectList[i] && IsOpen(i) && IsCardAt(*kGachaCamera, *_openEffectList[i], input.PointerPosition()))
			_tappedCard = static_cast<int>(i);
	// The tap is remembered, and the end comes once IsOpen also holds for the index after the last
	// card.
	if (_tappedCard && !isEnd() && IsOpen(_openEffectList.size()))
		End();
}

void UnitGachaDirector::OnLateFrame()
{
	// Comparing with the value written last keeps the ratio from being applied twice. With a ratio
	// of 1.2, an animated 30 becomes 36 and stays so until the timeline writes another value.
	if (kGachaCamera->fieldOfView != _writtenFieldOfView) // the timeline has animated the lens
		_writtenFieldOfView = kGachaCamera->fieldOfView *= ScreenFieldOfViewRatio();
	// Both effects are needed for the swap; if the opened one is missing, the closed one stays in
	// sight.
	for (size_t i = 0; i < _openEffectList.size(); i++)
		if (_effectList[i] && _openEffectList[i] && IsOpen(i))
		{
			_effectList[i]->SetActive(false);
			_openEffectList[i]->SetActive(true);
		}
}

void UnitGachaDirector::DeleteUnit()
{
	// The lists are emptied by the exchange before the effects are destroyed, so they do not hold
	// on to dead ones.
	for (std::vector<Ref<Object>>* effects : { &_effectList, &_openEffectList })
		for (const Ref<Object>& effect : std::exchange(*effects, {}))
			if (effect)
				effect->DestroyNow();
	for (Object* spawner : kSpawnerList)
		spawner->SetActive(false);
	if (kSpawnerOne)
		kSpawnerOne->SetActive(false);
}

void UnitGachaDirector::GachaEnd()
{
	DeleteUnit();
	StopDirector();
	Hide();
}

Task UnitWeaponGachaDirector::Init()
{
	co_await Director::Init();
	const GameInfo& info = GameInfo::Instance();
	// Starts at Rare and not at NONE, so the groups are set even if no drawn weapon is found in
	// the table.
	eRarityType highGrade = Rarity_Rare;
	for (const RewardData& drawn : GetDrawnWeapons(info.PortalResultData))
		if (const UnitWeaponRow* weapon = info.GameTable->FindUnitWeapon(drawn.Index))
			highGrade = std::max(highGrade, weapon->Rarity);
	Rewind();
	SetGachaDivision(highGrade);
}

// The introductions --------------------------------------------------------------------------------------------------

static void ShowBottomEffect(eRarityType rarity, Object& rare, Object& epic, Object& legend)
{
	// The outer comparisons are open, so a grade below Rare or above Legend still gets an effect.
	rare.SetActive(rarity <= Rarity_Rare);
	epic.SetActive(rarity == Rarity_Epic);
	legend.SetActive(rarity >= Rarity_Legend);
}

static void HoldFirstFrame(TimelinePlayer& player)
{
	player.Owner().SetActive(true);
	player.wrap = eTimelineWrap::Hold;
	player.Stop();
	// Stop goes back to the start and Show then draws that frame, so the scene is in place before
	// Play.
	player.Show();
}

void StageUnit(DravixUnit& unit, Object& parent, Light& light, const cGachaInfoData& data)
{
	light.Owner().SetLocalEuler(data.LightRot);
	Object& model = unit.Owner();
	model.SetParent(&parent);
	model.SetPosition(data.AddPosition);
	model.SetRotation(FromEuler(data.UnitRot));
	model.SetLocalScale(Vec3(data.Scale));
	unit.SetSDFLight(&light);
	// Switched on last, so that the unit is not seen at its old place or in the wrong light.
	model.SetActive(true);
}

// Plays one animation and, when its time is over, the next. If both are the same it is started
// once and left to run.
Task UnitPlayAni(Ref<DravixUnit> unit, eAnimation before, eAnimation after)
{
	if (!unit || unit->GetAniEvent() == nullptr)
		co_return;
	const float seconds = unit->GetAniEvent()->PlayAni(before);
	if (before == after)
		co_return;
	co_await Seconds(seconds);
	// The unit may have been destroyed or hidden during the wait, so it is tested again.
	if (unit && unit->Owner().IsActive())
		unit->GetAniEvent()->PlayAni(after);
}

PodiumLine::PodiumLine(const UnitRow& unit)
{
	// From Epic on, a unit speaks its greeting and the others the summon line. For an ID of 101
	// the text key is lobby_Touch_101_1 or lobby_chargacha_101.
	const bool hasSpoken = unit.Rarity >= Rarity_Epic;
	text = Format(hasSpoken ? "lobby_Touch_{0}_1" : "lobby_chargacha_{0}", unit.ID);
	voice = Format("Sound/Fx/Voice/{0}/{1}_lobby_{2}.ogg", unit.Icon, unit.ID, hasSpoken ? "greeting1" : "chargacha");
}

void UnitGachaIntroDirector::SetGachaIntro(DravixUnit& unit, const cGachaUnitInfo& info)
{
	_introUnit = unit;
	// The same number picks the pose and the one backdrop that is shown. A variant without data of
	// its own uses HighData.
	const int variant = GameInfo::Instance().Random.IntInclusive(0, static_cast<int>(kRndTypeObjs.size()) - 1);
	const cGachaInfoData& data = info.GetInfoData(variant) != nullptr ? *info.GetInfoData(variant) : info.HighData;
	_beforeAnim = data.BeforeAnim;
	_afterAnim = data.AfterAnim;
	StageUnit(unit, *kUnitPos, *CharLight, data);
	for (size_t i = 0; i < kRndTypeObjs.size(); i++)
		kRndTypeObjs[i]->SetActive(static_cast<int>(i) == variant);
	ShowBottomEffect(unit.UnitTableData()->Rarity, *kRareBottomEffect, *kEpicBottomEffect, *kLegendBottomEffect);
	HoldFirstFrame(*Player());
}

void UnitGachaIntroDirector::Play()
{
	_aniCr.Start(UnitPlayAni(_introUnit, _beforeAnim, _afterAnim));
	_voice.Start(Speak());
	Director::Play();
}

Task UnitGachaIntroDirector::Speak()
{
	co_await Seconds(speakTime);
	// Tested after each wait, since the unit may be gone or the show over by then. A voice that
	// does not exist leaves the introduction silent.
	if (!_introUnit || isEnd())
		co_return;
	const std::string address = PodiumLine(*_introUnit->UnitTableData()).voice;
	if (!AddressableMgr::Instance().AddressableResourceExists(address))
		co_return;
	const AudioClipPtr clip =
		co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(address, Application::Instance().ResType());
	if (clip && _introUnit && !isEnd())
		_introUnit->PlayAniSound(eSndType::Voice, clip, 0, eAudioMixerType::Master_Voice);
}

void UnitGachaIntroDirector::DestroyAllUnits()
{
	// Both tasks use the unit, so they are stopped before it is destroyed.
	_aniCr.Cancel();
	_voice.Cancel();
	for (const DravixUnit* unit : kUnitPos->FindAllInTree<DravixUnit>(true))
		unit->Owner().DestroyNow();
}

void UnitWeaponGachaIntroDirector::SetWeaponIntro(eRarityType rarity)
{
	ShowBottomEffect(rarity, *kRareBottomEffect, *kEpicBottomEffect, *kLegendBottomEffect);
	HoldFirstFrame(*Player());
}

/*
 * Lays out the cards of a finished summon, times their turning to the opening clip and offers the
 * next step: summoning again, using a copy, or in the tutorial redrawing or accepting.
 * InitComponent copies the result out of GameInfo and picks the card slots; Renewal fills them and
 * the panels around them from that copy, so it needs InitComponent to have run. OnLateFrame then
 * turns the cards by the clip's time. Whether kRevealBtn is active doubles as the flag for "still
 * turning", which ShowBars reads. A redraw replaces the result in GameInfo and shows the popup
 * anew, or the introduction if there are legends.
 */
#include "game/ui/summon/UIPortalSummonResultPopup.h"

#include "engine/animation/ClipPlayer.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/rules/Precious.h"
#include "game/rules/SummonRules.h"
#include "game/rules/UnLock.h"
#include "game/screens/Bars.h"
#include "game/screens/PupilPictures.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/SoundManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/tutorial/Tutorial.h"
#include "game/ui/unit/UIUnitPopup.h"

#include <set>

static constexpr float kFirstTurn = 0.15f, kTurnLength = 0.22f; // shares of the opening clip
static constexpr float kCardWidth = 122;
static constexpr double kSecondsToLook = 1; // the last of many quick taps must not pay for the next summon
static constexpr int kTurnSound = 63, kMusic = 1011;

void UIPortalResultSlot::UpdateSlot(const RewardData& drawn, const std::optional<RewardData>& duplicate)
{
	const GameInfo& info = GameInfo::Instance();
	// For a duplicate the card shows the weapon, and a tap explains it too; the mileage it became
	// is read from `drawn` further down.
	_rewardData = duplicate.value_or(drawn);
	const UnitRow* unit = _rewardData.Type == eREWARDTYPE::UNIT ? info.GameTable->FindUnit(_rewardData.Index) : nullptr;
	// Each table is asked only for its own reward type, so at most one of the two pointers is set.
	// Other rewards, such as goods, have neither and get the rarity NONE.
	const UnitWeaponRow* weapon =
		_rewardData.Type == eREWARDTYPE::UNITWEAPON ? info.GameTable->FindUnitWeapon(_rewardData.Index) : nullptr;
	const int rarity = static_cast<int>(unit ? unit->Rarity : weapon ? weapon->Rarity : eRarityType::NONE);

	ShowTexture(kUnitTex, GetUnitPortalSummonResultTexture(unit));
	ShowTexture(kWeaponTex, weapon ? GetWeaponTexture(weapon->LongIcon) : "");
	::SetActive(kUnitIconTex, weapon != nullptr);
	if (weapon)
		ShowMasked(*kUnitIconTex, GetUnitIconTexture(info.GameTable->FindUnit(weapon->UnitID)), "Mask_Pause_Dia");
	// Hidden only for a weapon that is not a duplicate.
	kBottomBGObj->SetActive(!weapon || duplicate);
	ShowText(kNameLabel, unit ? Text(unit->Name) : "");
	kRareUnit->SetActive(unit != nullptr);
	kRareUnit->UpdateSlot(rarity, 0, false);

	kBGSpr->SetSprite(rarity == 5 ? "Portalfrm_1" : rarity == 4 ? "Portalfrm_2" : "Portalfrm_3");
	// The clamp keeps the name within PortalCard_3 to PortalCard_5: a rarity of 2 takes the back
	// of 3.
	ShowTexture(kBackTex, Format("UI/UITexture/PortalCard_{0}.png", std::clamp(rarity, 3, 5)));
	kLineObj->SetActive(rarity > 4);
	// At most one effect lights up, the one whose index equals the rarity. A duplicate gets none,
	// nor does a rarity beyond the list.
	for (size_t i = 0; i < kResultEffects.size(); i++)
		kResultEffects[i]->SetActive(!duplicate && static_cast<int>(i) == rarity);
	kMileageObj->SetActive(drawn.Type == eREWARDTYPE::GOODS);
	kMileageLabel->SetText(Format("+{0}", drawn.Value));
	kNewObj->SetActive(_rewardData.bNew);
}

// Fakes a half turn by squeezing the card's width. The share is expected to be from 0 to 1, as
// OnLateFrame clamps it.
void UIPortalResultSlot::Turn(float share)
{
	// The sides swap at the half, where the cosine is zero and the card is seen edge-on, so the
	// change does not show.
	const bool isFaceUp = share >= 0.5f;
	kFrontObj->SetActive(isFaceUp);
	::SetActive(kBackTex, !isFaceUp);
	// The card swells towards the middle of its turn: lift is 1 at both ends and 1.14 at a share
	// of 0.5.
	const float angle = share * std::numbers::pi_v<float>, lift = 1 + 0.14f * std::sin(angle);
	// The absolute value keeps the front from being mirrored in the second half, and 0.02 keeps
	// the width from reaching zero. At a share of 0.25 the cosine is 0.71 and lift 1.10, which
	// gives a width of about 0.78 and a height of 1.10.
	kCardObj->SetLocalScale({ std::max(std::abs(std::cos(angle)), 0.02f) * lift, lift, 1 });
	// Full until the card is edge-on, then fading: 0.5 at a share of 0.75 and 0 when the card lies
	// open.
	kFlashSpr->SetAlpha(Clamp01(2 - 2 * share));
}

void UIPortalResultSlot::OnClickSlot()
{
	// The index is looked up whatever the reward's type is, so the type has to be checked as well:
	// another kind of reward could carry a unit's number.
	const UnitRow* unit = GameInfo::Instance().GameTable->FindUnit(_rewardData.Index);
	if (_rewardData.Type == eREWARDTYPE::UNIT && unit)
		FManager::Instance().ShowUI<UIUnitInfoPopup>(
			[unit, level = _rewardData.Value](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(*unit, level); });
	else
		ShowRewardInfo(_rewardData); // the card has no room for a weapon's name
}

void UIPortalSummonResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	SoundManager::Instance().PlayUIBgmByTID(kMusic);
	_resultData = info.PortalResultData;
	// Renewal reads both lists at the same index, so the second must be as long as the first.
	_resultData.RandomWeaponRewardList.resize(_resultData.RewardList.size());
	GameInfo::Notes().RewardList.clear();

	const size_t count = _resultData.RewardList.size();
	// `take` only appends, so cards from an earlier opening would otherwise stay in the list.
	_cards.clear();
	_heardCards = 0;
	// OnLateFrame moves this on while cards turn. Without cards it never does, and the second to
	// look counts from here.
	_turnedAt = GetWorld().RealTime();
	kRevealBtn->SetActive(true);
	const auto take = [this](UIPortalResultSlot& card, size_t) { _cards.push_back(&card); };
	// A single card has a slot of its own and several share the row. Both are filled, one of them
	// with a count of zero, so that the unused one shows nothing from before.
	FillRows(std::vector{ kPortalResultOneSlot }, count == 1 ? 1 : 0, take);
	FillRows(kPortalResultTenSlotArr, count > 1 ? count : 0, take);
	// Moves the row by half the width of its empty seats. With ten seats and seven cards, 3 * 122
	// / 2 = 183.
	const auto free = static_cast<float>(kPortalResultTenSlotArr.size() - _cards.size());
	kSeveralObj->SetLocalPosition(Vec3(free * kCardWidth / 2, 0, 0));
}

// Runs again from ReEnable, so it sets each panel both ways and leaves the turning of the cards
// alone.
void UIPortalSummonResultPopup::Renewal()
{
	for (size_t i = 0; i < _cards.size(); i++)
		_cards[i]->UpdateSlot(_resultData.RewardList[i], _resultData.RandomWeaponRewardList[i]);
	ShowGuest();
	ExplainCopies();
	ShowPity();
	const int mileage = GetEarnedMileage(_resultData);
	kEarnedObj->SetActive(mileage != 0);
	kEarnedLabel->SetText("+" + ToCount(mileage));

	const bool isTutorial = IsTutorial(GameInfo::Instance());
	const std::shared_ptr<const PortalData>& portal = _resultData.LastPortalData;
	TopBarUnit()->ChangeTab(portal ? portal->PortalID : 0, 0);
	ShowBars();
	kTutorialObj->SetActive(isTutorial);
	kCloseBtn->SetActive(!isTutorial);
	kReBtn->SetActive(false);
	if (!isTutorial && portal)
		kReBtn->UpdateSlot(portal, CountForMore(*portal));
}

/// One is followed by one. After several come ten, or the few letters that are left.
int UIPortalSummonResultPopup::CountForMore(const PortalData& portal) const
{
	// After a single summon the answer is one whatever `few` says. After several, a `few` of 4
	// gives 4, while 0 or 1 gives SUMMON_MAX.
	const int few = CountSmallSummon(GameInfo::Instance(), portal);
	return _resultData.LastPortalCount == SUMMON_MIN ? SUMMON_MIN : few > SUMMON_MIN ? few : SUMMON_MAX;
}

/// Whoever comes alone stands beside the card.
void UIPortalSummonResultPopup::ShowGuest()
{
	constexpr float kBesideGuest = 230;
	// The size is checked first, so the first reward is read only when there is one.
	const bool isAlone = _cards.size() == 1 && _resultData.RewardList[0].Type == eREWARDTYPE::UNIT;
	const UnitRow* guest = isAlone ? GameInfo::Instance().GameTable->FindUnit(_resultData.RewardList[0].Index) : nullptr;
	ShowTexture(kGuestTex, guest ? GetPupilPicture(guest->Icon, ePupilPose::Cheer) : "");
	// Without a guest the card goes back to the middle, which undoes the shift of an earlier
	// result.
	kPortalResultOneSlot->Owner().SetLocalPosition(Vec3(guest ? kBesideGuest : 0, 0, 0));
}

/// The most powerful pupil whom copies like those drawn can raise: the skills of a namesake who is played, or else a grade.
static GrowthStep FindUseOfCopies(const GameInfo& info, const std::vector<RewardData>& drawn)
{
	// Sets, so that a unit drawn several times in one summon is weighed once.
	std::set<int> copies, grades;
	for (const RewardData& reward : drawn)
	{
		const bool isCopy = reward.Type == eREWARDTYPE::UNIT && !reward.bNew;
		const UnitRow* row = isCopy ? info.GameTable->FindUnit(reward.Index) : nullptr;
		if (!row)
			continue;
		copies.insert(row->ID);
		if (row->Rarity < eRarityType::Rarity_Epic) // the others are too good for that
			grades.insert(static_cast<int>(row->Rarity));
	}
	GrowthStep skill{ eGrowth::Skill }, grade{ eGrowth::Grade };
	// Keeps the stronger pupil; on equal power the first one found stays.
	const auto improve = [&info](GrowthStep& use, const UnitRef& pupil) {
		if (!use.unit || pupil->GetUnitPower(info) > use.unit->GetUnitPower(info))
			use.unit = pupil;
	};
	// Three things must hold: the player owns that unit, it has skill levels left, and HasPrecious
	// agrees to its use for skills.
	for (const int copy : copies)
		if (const UnitRef pupil = FindBestCopy(info.UnitList.Items(), copy);
			pupil && CountSkillLevelsLeft(info, *pupil) > 0 && HasPrecious(info, { &pupil, 1 }, eUnitUse::Skill))
			improve(skill, pupil);
	// Here the copy need not be of the same unit: the pupil's grade number has to equal the rarity
	// number of a drawn copy.
	for (const UnitRef& pupil : info.UnitList)
		if (grades.contains(pupil->Grade) && PreviewGrowth(info, { eGrowth::Grade, pupil }, {}).isOpen)
			improve(grade, pupil);
	// A skill goes before a grade even if the grade's pupil is stronger. If neither was found, the
	// step returned has no unit, and ExplainCopies hides its button.
	return skill.unit ? skill : grade;
}

/// Says what one is good for, and leads there.
void UIPortalSummonResultPopup::ExplainCopies()
{
	const GameInfo& info = GameInfo::Instance();
	_copyUse = IsTutorial(info) ? GrowthStep() : FindUseOfCopies(info, _resultData.RewardList);
	const UnitRef& raised = _copyUse.unit;
	kCopyBtn->SetActive(raised != nullptr);
	if (raised)
		kCopyLabel->SetText(Text(_copyUse.kind == eGrowth::Skill ? "Portal_CopyRaisesSkills" : "Portal_CopyRaisesGrade",
			Text(raised->TableData->Name), raised->Grade));
}

/// How near the next sure guest has come, also by ten copies.
void UIPortalSummonResultPopup::ShowPity()
{
	const GameInfo& info = GameInfo::Instance();
	const std::shared_ptr<const PortalData>& portal = _resultData.LastPortalData;
	const ItemTbLRow* gauge = portal && !IsTutorial(info) ? FindPityGauge(info, *portal) : nullptr;
	kPityObj->SetActive(gauge != nullptr);
	if (!gauge)
		return;
	const int64_t count = GetHaveCount(info, eREWARDTYPE::ITEM, gauge->ID);
	// With a Value1 of 100, a count of 99 still gets the description and 100 the waiting text.
	kPityLabel->SetText(count >= gauge->Value1 ? Text("Portal_GuestWaits") : DescribePity(info, *portal, *gauge));
	ShowProgress(*kPityGauge, count, gauge->Value1);
}

void UIPortalSummonResultPopup::OnClick_CopyBtn()
{
	// The step is copied into the callback, as a later Renewal overwrites _copyUse.
	Manager().ShowUI<UIUnitPopup>([use = _copyUse](UIUnitPopup& pupils) { pupils.SetData(use); });
}

void UIPortalSummonResultPopup::OnClick_Earned()
{
	ShowRewardInfo(RewardData(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::MILEAGE), GetEarnedMileage(_resultData)));
}

/// The player may come back from the shop, able to pay in another way.
void UIPortalSummonResultPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

/// The cards follow the opening clip's time, so that skipping the clip turns them all.
void UIPortalSummonResultPopup::OnLateFrame()
{
	// A clip that no longer plays counts as finished, so the cards stay face up afterwards.
	const float time = IsPlayAnimtion(AniNameList().front()) ? UIAni->NormalizedTime() : 1;
	// Spreads the starts so that the last turn ends before the clip does. With a SUMMON_MAX of ten
	// the step is 0.063: the third card starts at 0.276 and is edge-on at 0.386, and the tenth
	// turns from 0.717 to 0.937.
	const float step = (1 - kFirstTurn - kTurnLength) / SUMMON_MAX;
	size_t faceUp = 0;
	// Starts at 1 so that an empty result counts as turned. After the loop it holds the share of
	// the last card, which starts latest and is never ahead of the others.
	float lastShare = 1;
	for (size_t i = 0; i < _cards.size(); i++)
	{
		lastShare = time >= 1 ? 1 : Clamp01((time - kFirstTurn - step * static_cast<float>(i)) / kTurnLength);
		_cards[i]->Turn(lastShare);
		faceUp += lastShare >= 0.5f;
	}
	// One sound a frame at most, however many cards passed the half in it: a skip from three open
	// cards to ten is heard once.
	if (std::exchange(_heardCards, faceUp) < faceUp)
		SoundManager::Instance().PlayUISnd(kTurnSound);
	kGuestTex->SetAlpha(lastShare);
	if (lastShare < 1)
		_turnedAt = GetWorld().RealTime();
	// Stays true for kSecondsToLook after the last card has come to rest, because _turnedAt was
	// refreshed until then.
	const bool isTurning = GetWorld().RealTime() - _turnedAt < kSecondsToLook;
	if (isTurning == kRevealBtn->IsActiveSelf())
		return;
	// Must come before ShowBars, which reads this button's state.
	kRevealBtn->SetActive(isTurning);
	ShowBars();
}

/// Not before the cards have turned: a tap that is to hurry them would lead away.
void UIPortalSummonResultPopup::ShowBars()
{
	const bool isShown = !kRevealBtn->IsActiveSelf() && !IsTutorial(GameInfo::Instance());
	TopBarUnit()->SetActive(isShown);
	Owner().FindInTree<UIBackHomeUnit>(true)->SetActive(isShown);
}

// Moves only the clip; the next OnLateFrame finds it at its end and opens the cards. The button
// itself stays for the second to look.
void UIPortalSummonResultPopup::OnClick_Reveal() { UIAni->SetNormalizedTime(1); }

void UIPortalSummonResultPopup::CloseUI()
{
	PlayLobbyMusic();
	FComponent::CloseUI();
}

// Units of legend rarity or above; goods and weapons drop out. Serves both the old result and the
// redrawn one.
static std::vector<RewardData> ListLegends(const PortalResultData& result)
{
	std::vector<RewardData> legends;
	std::ranges::copy_if(result.RewardList, std::back_inserter(legends), [](const RewardData& drawn) {
		const UnitRow* unit = drawn.Type == eREWARDTYPE::UNIT ? GameInfo::Instance().GameTable->FindUnit(drawn.Index) : nullptr;
		return unit && unit->Rarity >= eRarityType::Rarity_Legend;
	});
	return legends;
}

/// Who is sent away does not come back, so a lucky player is asked first.
void UIPortalSummonResultPopup::OnClick_TutorialRe()
{
	if (ListLegends(_resultData).empty())
		return DrawAgain();
	// The popup may be gone by the time the player answers, so the callback holds a Ref and tests
	// it.
	AskLoss(Text("NoticeTitle"), Text("Portal_Summon_Tutorial_GiveUpLegend"), [self = Ref(this)] {
		if (self)
			self->DrawAgain();
	});
}

void UIPortalSummonResultPopup::DrawAgain()
{
	// Writes the new draw to GameInfo. The next line must read it there, since _resultData still
	// holds the old one.
	StartTutorialGacha(GameInfo::Instance());
	const std::vector<RewardData> legends = ListLegends(GameInfo::Instance().PortalResultData);
	if (legends.empty())
		Manager().ShowUI<UIPortalSummonResultPopup>();
	else // the others were met the first time, but such a moment never passes in silence
	{
		Manager().HideUI(eScreen::PortalSummonResultPopup);
		PlayUnitIntro(legends, true);
	}
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::GACHA_REROLL, "", true);
}

void UIPortalSummonResultPopup::OnClick_TutorialConfirm()
{
	AskConfirm(Text("NoticeTitle"), Text("Portal_Summon_Tutorial_Fix_Desc"), [self = Ref(this)] {
		if (!self)
			return;
		self->CloseUI();
		PlayTutorial(eTutorialStep::Lobby_14004);
		AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::TUTORIAL_GACHA_04_RESULT, "", true);
	});
}

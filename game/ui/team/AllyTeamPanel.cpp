/*
 * Shows the player's own team while a battle is prepared: member cards with speed and matchups,
 * relation skills, power, the leader's aura and the type bonus. SetAllyTeamInfo stores the plan
 * and redraws from it; the other methods read _plan and so need that call first. The panel does
 * not change the team itself: taps and drops on the cards go to the caller's `remove` and `move`
 * events as slot numbers.
 */
#include "game/base/Formats.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/UnLock.h"
#include "game/screens/UIEffects.h"
#include "game/ui/autobattle/AutoSkillPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/team/TeamPanels.h"

void AllyTeamPanel::SetAllyTeamInfo(PlanRef plan, const Events& events)
{
	_plan = std::move(plan);
	const GameInfo& info = GameInfo::Instance();
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, *_plan);
	const auto partners = GetRelationPartners(info, *_plan);
	// The places invite only while the deck is empty, and not in the tutorial.
	const bool isInviting = !IsDeckEquipCheck(&_plan->deck) && !IsTutorial(info);
	for (size_t i = 0; i < partners.size(); i++)
	{
		const int slot = static_cast<int>(i);
		ShowSlot(slot, enemies, events);
		kRelationSkillList[i]->UpdateSlot(partners[i]);
		// Switched off first, so that places beyond maxCount and those of a filled team do not
		// keep the effect from an earlier call.
		kUnSelectEffList[i]->SetActive(false);
		if (isInviting && slot < _plan->maxCount)
			TweenerPlay(*kUnSelectEffList[i]);
	}
	kAllyTeamPowerLabel->SetText(ToCount(_plan->IsRoguelite() ? 0 : GetDeckPower(info, &_plan->deck)));

	const UnitSkillRow* aura = GetLeaderSkill(info, *_plan);
	kAuraSpr->SetSprite(aura ? aura->Icon.View() : "leader_none");
	kAuraEff->SetActive(aura != nullptr);
	SetUnitTypeBuff();
	kRecommendBtn->SetActive(!_plan->recommended.empty());
}

void AllyTeamPanel::ShowSlot(int slot, const std::vector<eUnitAttributeType>& enemies, const Events& events)
{
	const GameInfo& info = GameInfo::Instance();
	const auto i = static_cast<size_t>(slot);
	UICharListSlot& card = *kAllyCharSlotList[i];
	// Places at or beyond maxCount count as empty without asking the plan.
	const UnitRef unit = slot < _plan->maxCount ? _plan->UnitAt(info, slot) : nullptr;
	DeckPlace& place = *card.Owner().Parent()->Find<DeckPlace>();
	// Cleared before anything else: an empty place returns early and the tutorial sets no handler,
	// so the drop of an earlier member would remain.
	place.SetDrop(nullptr);
	if (!unit || !unit->TableData)
	{
		// The second argument tells an open empty place from a closed one. With a maxCount of 3,
		// slot 2 is open and slot 3 closed.
		card.UpdateNoneSlot(slot, slot < _plan->maxCount);
		Hide(kAllySpdLabelList[i], kAllyDispSlotList[i], kStrongLabelList[i], kWeakLabelList[i]);
		return;
	}
	card.UpdateSlot_UnitData(slot, unit, _plan->battleType);
	// The events are copied into the callbacks, which outlive the reference passed in.
	card.SetCallBack([remove = events.remove, slot](UICharListSlot&) { remove(slot); });
	if (!IsTutorial(info))
		place.SetDrop([this, move = events.move, slot](const Vec2& pixel) {
			// A drop beside the places, or back on the same one, changes nothing.
			if (const int to = PlaceAt(pixel); to != kNoSlot && to != slot)
				move(slot, to);
		});
	card.SetPressCallBack([unit](UICharListSlot&) {
		FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Unit(unit); });
	});
	card.SetBan(!MayField(info, *_plan, *unit));
	ShowText(kAllySpdLabelList[i], Format("{0}", unit->GetTotalStats(info, eBattleStats::SPD)));

	// With either weekday bonus each member shows its own colour: in a team of one weekday that is the leader's.
	const bool hasBonus = !_plan->IsRoguelite() && GetDeckDispositionFlag(info, _plan->deck, _plan->maxCount) != 0;
	const auto disposition = static_cast<int>(unit->TableData->Disposition);
	const Color color = GetDispositionColor(info, hasBonus ? disposition : 0);
	card.SetDispositionColor(color);
	kAllyDispSlotList[i]->UpdateSlot(disposition, color, hasBonus);

	const Matchup matchup = GetMatchup(info, unit->TableData->AttributeType, enemies);
	// A count of zero gives an empty text, not a "0".
	ShowText(kStrongLabelList[i], matchup.strong > 0 ? ToCount(matchup.strong) : "");
	ShowText(kWeakLabelList[i], matchup.weak > 0 ? ToCount(matchup.weak) : "");
}

// Tests only the places in use, in order, and returns the first that contains the pixel.
int AllyTeamPanel::PlaceAt(const Vec2& pixel) const
{
	const UIEvents& events = GetWorld().Get<UIEvents>();
	for (int slot = 0; slot < _plan->maxCount; slot++)
		if (events.PixelsOf(*kAllyCharSlotList[static_cast<size_t>(slot)]->Owner().Find<Widget>()).Contains(pixel))
			return slot;
	return kNoSlot;
}

void AllyTeamPanel::SetUnitTypeBuff()
{
	const TypeBonus bonus = GetTypeBonus(GameInfo::Instance(), *_plan);
	kEffUnitSpr->SetSprite(bonus.sprite);
	// A count with the type NONE means the bonus for a team of all different types; a count of
	// zero means no bonus.
	if (bonus.count == 0)
		kEffUnit->SetActive(false);
	else if (bonus.type == eUnitAttributeType::NONE)
		kEffUnit->UpdateAllDiffType();
	else
		kEffUnit->UpdateUnit(bonus.count, static_cast<int>(bonus.type));
}

void AllyTeamPanel::PlayAdded(int slot)
{
	// Plays the tween on the place around the card. A slot out of range makes at() throw.
	TweenerThisPlay<TweenScale>(*kAllyCharSlotList.at(static_cast<size_t>(slot))->Owner().Parent());
}

void AllyTeamPanel::OnClick_AuraBtn()
{
	const GameInfo& info = GameInfo::Instance();
	if (const UnitSkillRow* aura = GetLeaderSkill(info, *_plan))
		UISkillDetailPopup::Open(UnitSkillData(info, aura->ID, 0, 1));
	else
		ShowToast(Text("Battle_ToolTip_Aura_None"));
}

void AllyTeamPanel::OnClick_AutoSetting()
{
	// The setup page needs at least one member, so an empty deck gets a message instead.
	if (!IsDeckEquipCheck(&_plan->deck))
		return ShowToast(Text("Deck_Error_Empty"));
	FManager::Instance().ShowUI<UIAutoBattleSetupPopup>([plan = _plan](UIAutoBattleSetupPopup& popup) { popup.SetData(plan); });
}

void AllyTeamPanel::OnClick_AttrInfoBtn() { FManager::Instance().ShowUI(eScreen::AttrDispInfoPopup); }

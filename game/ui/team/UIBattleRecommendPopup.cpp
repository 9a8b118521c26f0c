#include "game/ui/team/UIBattleRecommendPopup.h"

#include "game/base/Formats.h"
#include "game/battle/model/Odds.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/unit/UIUnitPopup.h"

static constexpr int kCharTab = 0, kTeamTab = 1;

/// The player's own pupil with all that trains him, or how to obtain one.
static void ShowInfo(const UnitRow& row)
{
	if (const UnitRef own = FindBestCopy(GameInfo::Instance().UnitList.Items(), row.ID))
		FManager::Instance().ShowUI<UIUnitPopup>([own](UIUnitPopup& pupils) { pupils.SetData({ eGrowth::Level, own }); });
	else
		FManager::Instance().ShowUI<UIUnitInfoPopup>([&row](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(row, 1); });
}

/// The player's copy if there is one, else the character as it is summoned.
static void ShowCharacter(UICharListSlot& slot, int index, const UnitRow& row, UnitRef owned)
{
	if (owned)
		slot.UpdateSlot_UnitData(index, std::move(owned));
	else
		slot.UpdateSlot_TID(index, row.ID, 0, static_cast<int>(row.Rarity), 0);
	slot.SetCallBack([&row](UICharListSlot&) { ShowInfo(row); });
}

static constexpr std::string_view kReady = "Team_Joins", kNotNeeded = "Team_NotNeeded";

/// The team that a tap on "Best team" would bring, if that is marked as a better one. Else the present one.
static DeckData GetMarkedTeam(const GameInfo& info, const BattlePlan& plan)
{
	BattlePlan best = plan;
	const bool isMarked = IsDeckComplete(info, plan) && HasStrongerTeam(info, plan) && StrengthenDeck(info, best);
	return isMarked ? best.deck : plan.deck;
}

/// What the player may have to do before he can follow the advice.
static std::string_view StateOf(const GameInfo& info, const BattlePlan& plan, const DeckData& marked, int unitTableId)
{
	const UnitRef own = FindBestCopy(info.UnitList.Items(), unitTableId);
	if (!own)
		return "Team_NotOwned";
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	if (std::ranges::count(team, unitTableId, &UnitData::TableID) > 0)
		return "Team_IsIn";
	// Whoever would be the weakest of the team is left out again by "Best team".
	const bool isWeakest =
		!team.empty() && std::ranges::all_of(team, [&own](const UnitData* member) { return member->Level > own->Level; });
	const bool isUntrained = isWeakest || IsBeginner(info, *own, GetEnemyLevel(info, plan));
	const bool isMarked = std::ranges::count(marked.UnitUIDList, own->UnitUID) > 0;
	if (isMarked || (!isUntrained && IsWorthTakingAlong(info, plan, own)))
		return kReady;
	const bool wouldHelp = IsForDamage(info, plan) ? isUntrained : WouldHelpOnceTrained(info, plan, *own);
	return wouldHelp || !IsDeckComplete(info, plan) ? "Team_TrainFirst" : kNotNeeded;
}

void UIRecommendUnitSlot::UpdateSlot(
	const BattlePlan& plan, const DeckData& marked, int unitTableId, std::string_view descKey, std::function<void()> takeAlong)
{
	const GameInfo& info = GameInfo::Instance();
	_row = info.GameTable->FindUnit(unitTableId);
	SetActive(_row != nullptr);
	if (!_row)
		return;
	ShowTexture(kFigureTex, GetUnitFullTexture(_row->Icon));
	kNameLabel->SetText(Text(_row->Name));
	kDescLabel->SetText(Text(descKey));
	const std::string_view state = StateOf(info, plan, marked, unitTableId);
	_takeAlong = state == kReady ? std::move(takeAlong) : [this] { ShowInfo(*_row); };
	kStateLabel->SetText(Text(state));
}

void UIRecommendUnitSlot::OnClick_Card() { _takeAlong(); }

void UIRecommendTeamUnit::SetUnit(int index, const UnitRow* row, UnitRef maxPowerUnit)
{
	SetActive(row != nullptr);
	if (!row)
		return;
	::SetActive(kNotHaveLabel, !maxPowerUnit);
	ShowCharacter(*kCharSlot, index, *row, std::move(maxPowerUnit));
	kNameLabel->SetText(Text(row->Name));
}

void UIRecommendTeamUnit::ShowStandIn(const UnitData* unit)
{
	ShowText(kStandInLabel, unit ? Text("Team_StandIn", Text(unit->TableData->Name)) : "");
}

void UIBattleRecommendPopup::OnAwake()
{
	kTab->EventCallBack = [this](int index, SelectEvent) {
		kCharRoot->SetActive(index == kCharTab);
		kTeamRoot->SetActive(index == kTeamTab);
		return true;
	};
}

void UIBattleRecommendPopup::SetData(PlanRef plan, SetTeam setTeam)
{
	_plan = std::move(plan);
	_recommendUnitTIDList = GetRecommendedIds(_plan->recommended, eRecType::Unit);
	_recommendTeamTIDList = GetRecommendedIds(_plan->recommended, eRecType::Team);
	_setTeam = std::move(setTeam);
}

void UIBattleRecommendPopup::InitComponent()
{
	const bool hasBoth = !_recommendUnitTIDList.empty() && !_recommendTeamTIDList.empty();
	kTab->Owner().SetActive(hasBoth);
	kCharRoot->SetLocalPosition(Vec3(0, hasBoth ? -56 : -28, 0));
	kTab->SetTab(_recommendUnitTIDList.empty() ? kTeamTab : kCharTab);
	const GameInfo& info = GameInfo::Instance();
	kTacticsObj->SetActive(GetMainEnemy(info, _plan->Row()).boss != nullptr); // only there it says how to fight
	const std::vector<int>& named = _recommendUnitTIDList.empty() ? _recommendTeamTIDList : _recommendUnitTIDList;
	const UnitRow* first = named.empty() ? nullptr : info.GameTable->FindUnit(named.front());
	ShowTexture(kFigureTex, first ? GetUnitFullTexture(first->Icon) : "");
}

void UIBattleRecommendPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal(); // somebody may have been trained
}

void UIBattleRecommendPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const DeckData marked = GetMarkedTeam(info, *_plan);
	FillRows(kRecommendUnitSlotList, _recommendUnitTIDList.size(), [&](UIRecommendUnitSlot& row, size_t i) {
		const int id = _recommendUnitTIDList[i];
		row.UpdateSlot(*_plan, marked, id, GetAdviceKey(*_plan, eRecType::Unit, i + 1), [this, id] { TakeAlong(id); });
	});
	const std::vector<UnitRef> team = FullTeam();
	std::vector<UnitRef> others = team;
	std::erase_if(others, [this](const UnitRef& unit) { return std::ranges::count(_recommendTeamTIDList, unit->TableID) > 0; });
	auto standIn = others.begin();
	FillRows(kTeamUnitList, _recommendTeamTIDList.size(), [&](UIRecommendTeamUnit& member, size_t i) {
		const int id = _recommendTeamTIDList[i];
		member.SetUnit(static_cast<int>(i), info.GameTable->FindUnit(id), FindBestCopy(info.UnitList.Items(), id));
		const bool comes = std::ranges::count(team, id, [](const UnitRef& unit) { return unit->TableID; }) > 0;
		member.ShowStandIn(comes || standIn == others.end() ? nullptr : (standIn++)->get());
	});
	ArrangeCards(static_cast<int>(std::min(_recommendUnitTIDList.size(), kRecommendUnitSlotList.size())));
	kTeamDescLabel->SetText(_recommendTeamTIDList.empty() ? "" : Text(GetAdviceKey(*_plan, eRecType::Team, 0)));
	const bool isIn =
		std::ranges::all_of(team, [this](const UnitRef& unit) { return _plan->SlotOf(_plan->KeyOf(*unit)) != kNoSlot; });
	kTeamSetBtn->SetEnabled(!isIn); // nor is there anything to use if nobody is known
	SetButtonText(*kTeamSetBtn, Text(isIn && !team.empty() ? "Team_IsIn" : "Team_UseTeam"));
}

/// They share the window's width. A card alone would cut its pupil off if it took all of it.
void UIBattleRecommendPopup::ArrangeCards(int count)
{
	constexpr int kWidth = 1004, kGap = 8;
	const int width = (kWidth + kGap) / std::max(count, 2) - kGap;
	for (int i = 0; i < count; i++)
	{
		Widget& card = *kRecommendUnitSlotList[static_cast<size_t>(i)]->Owner().Find<Widget>();
		card.SetSize(width, card.Height());
		card.Owner().SetLocalPosition(Vec3(static_cast<float>((2 * i - count + 1) * (width + kGap) / 2), 0, 0));
	}
}

std::vector<UnitRef> UIBattleRecommendPopup::FullTeam() const
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<UnitRef> trained = ListTrainedUnits(info, *_plan);
	std::vector<UnitRef> team;
	for (const int id : _recommendTeamTIDList)
		if (UnitRef best = FindBestCopy(trained, id))
			team.push_back(std::move(best));
	BattlePlan filled = *_plan;
	SetDeckUnits(filled, team);
	const int size = GetDeckUnitCnt(filled.deck);
	if (team.size() == _recommendTeamTIDList.size() || size == filled.maxCount ||
		(size > 0 && size == GetOpenStarLimit(info, filled.Row())))
		return team;
	AutoFillDeck(info, filled, trained);
	for (const UnitData* unit : GetDeckUnits(info, filled.deck))
		if (std::ranges::count(team, unit->UnitUID, &UnitData::UnitUID) == 0)
			team.push_back(info.GetUnitData(unit->UnitUID));
	return team;
}

/// The advice does not know how far the player's pupils have come.
static std::string WithPowerLost(const BattlePlan& plan, const std::vector<UnitRef>& team, const std::string& question)
{
	const GameInfo& info = GameInfo::Instance();
	BattlePlan advised = plan;
	SetDeckUnits(advised, team);
	const int power = GetDeckPower(info, &advised.deck), own = GetDeckPower(info, &plan.deck);
	const int wins = GetForecast(info, advised).wins, ownWins = GetForecast(info, plan).wins;
	if (wins < ownWins)
		return Text("StageRecPick_TeamSet_LessSafe", wins, ownWins) + "\n" + question;
	return power >= own ? question : Text("StageRecPick_TeamSet_Weaker", ToCount(power), ToCount(own)) + "\n" + question;
}

void UIBattleRecommendPopup::TakeAlong(int unitTableId)
{
	const GameInfo& info = GameInfo::Instance();
	BattlePlan joined = *_plan;
	::TakeAlong(info, joined, FindBestCopy(info.UnitList.Items(), unitTableId));
	std::vector<UnitRef> team;
	for (const UnitData* unit : GetDeckUnits(info, joined.deck))
		team.push_back(info.GetUnitData(unit->UnitUID));
	if (GetOdds(info, joined) > GetOdds(info, *_plan))
		return AskToUse(team, "StageRecPick_TeamSet_FormationConfirm");
	if (GetDeckPower(info, &joined.deck) < GetDeckPower(info, &_plan->deck)) // a bonus is lost, or somebody stronger leaves
		ShowToast(Text("Deck_BetterMatch"));
	Use(team);
}

void UIBattleRecommendPopup::Use(const std::vector<UnitRef>& team)
{
	Notify(_setTeam, team);
	CloseUI();
}

void UIBattleRecommendPopup::AskToUse(const std::vector<UnitRef>& team, std::string_view question)
{
	AskConfirm(
		Text("NoticeTitle"), WithPowerLost(*_plan, team, Text(question)), [self = Ref<UIBattleRecommendPopup>(this), team] {
			if (self)
				self->Use(team);
		});
}

void UIBattleRecommendPopup::OnClick_SetTeam()
{
	const std::vector<UnitRef> team = FullTeam();
	const bool isComplete = team.size() >= _recommendTeamTIDList.size();
	AskToUse(team, isComplete ? "StageRecPick_TeamSet_FormationConfirm" : "StageRecPick_TeamSet_NotOwnedChar");
}

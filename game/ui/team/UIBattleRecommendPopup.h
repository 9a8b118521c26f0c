/// The advice for a stage: characters worth bringing, and a whole team that one button puts into the deck.
#pragma once

#include "game/rules/BattlePlan.h"
#include "game/ui/slots/UICharListSlot.h"

/// A recommended character with the reason.
class UIRecommendUnitSlot : public FSlot
{
	FIELDS(UIRecommendUnitSlot, kFigureTex, kNameLabel, kDescLabel, kStateLabel)
	OPERATIONS(UIRecommendUnitSlot, OnClick_Card)

public:
	/// `marked`: the better team that the player is pointed to, or his own. `takeAlong`: what a tap does once the player's own is
	/// ready for these enemies. Before, it leads to what trains him.
	void UpdateSlot(const BattlePlan& plan, const DeckData& marked, int unitTableId, std::string_view descKey,
		std::function<void()> takeAlong);

private:
	void OnClick_Card();

	Picture* kFigureTex = nullptr;
	Label *kNameLabel = nullptr, *kDescLabel = nullptr, *kStateLabel = nullptr;
	const UnitRow* _row = nullptr;
	std::function<void()> _takeAlong;
};

/// A member of the recommended team.
class UIRecommendTeamUnit : public FUnit
{
	FIELDS(UIRecommendTeamUnit, kCharSlot, kNameLabel, kNotHaveLabel, kStandInLabel)

public:
	/// `maxPowerUnit` is the player's best copy, or null.
	void SetUnit(int index, const UnitRow* row, UnitRef maxPowerUnit);
	/// Null if nobody goes in this character's place.
	void ShowStandIn(const UnitData* unit);

private:
	UICharListSlot* kCharSlot = nullptr;
	Label *kNameLabel = nullptr, *kNotHaveLabel = nullptr, *kStandInLabel = nullptr;
};

class UIBattleRecommendPopup : public FComponent
{
	FIELDS(UIBattleRecommendPopup, kTab, kFigureTex, kCharRoot, kRecommendUnitSlotList, kTeamRoot, kTeamUnitList, kTeamDescLabel,
		kTeamSetBtn, kTacticsObj)
	OPERATIONS(UIBattleRecommendPopup, OnClick_SetTeam)

public:
	using SetTeam = std::function<void(const std::vector<UnitRef>&)>;
	/// For a stage with advice. The tab of a kind that it lacks is locked.
	void SetData(PlanRef plan, SetTeam setTeam);

	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	void ArrangeCards(int count);
	/// For whoever is missing or was never trained comes one of the player's pupils who would do best beside the others.
	std::vector<UnitRef> FullTeam() const;
	void TakeAlong(int unitTableId);
	void Use(const std::vector<UnitRef>& team);
	void AskToUse(const std::vector<UnitRef>& team, std::string_view question);
	void OnClick_SetTeam();

	FTab* kTab = nullptr;
	Picture* kFigureTex = nullptr;
	Object *kCharRoot = nullptr, *kTeamRoot = nullptr, *kTacticsObj = nullptr;
	std::vector<UIRecommendUnitSlot*> kRecommendUnitSlotList;
	std::vector<UIRecommendTeamUnit*> kTeamUnitList;
	Label* kTeamDescLabel = nullptr;
	Button* kTeamSetBtn = nullptr;
	PlanRef _plan;
	std::vector<int> _recommendUnitTIDList, _recommendTeamTIDList;
	SetTeam _setTeam;
};

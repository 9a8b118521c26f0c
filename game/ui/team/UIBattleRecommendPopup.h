/// The advice for a stage: characters worth bringing, and a whole team that one button puts into the deck.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/rules/BattlePlan.h"
#include "game/ui/slots/UICharListSlot.h"

/// A recommended character with the reason. A tap explains him.
class UIRecommendUnitSlot : public FSlot
{
	FIELDS(UIRecommendUnitSlot, kFigureTex, kNameLabel, kDescLabel)
	OPERATIONS(UIRecommendUnitSlot, OnClick_Card)

public:
	void UpdateSlot(int unitTableId, std::string_view descKey);

private:
	void OnClick_Card();

	Picture* kFigureTex = nullptr;
	Label *kNameLabel = nullptr, *kDescLabel = nullptr;
	const UnitRow* _row = nullptr;
};

/// A member of the recommended team.
class UIRecommendTeamUnit : public FUnit
{
	FIELDS(UIRecommendTeamUnit, kCharSlot, kNameLabel, kNotHaveLabel)

public:
	/// `maxPowerUnit` is the player's best copy, or null.
	void SetUnit(int index, const UnitRow* row, UnitRef maxPowerUnit);

private:
	UICharListSlot* kCharSlot = nullptr;
	Label *kNameLabel = nullptr, *kNotHaveLabel = nullptr;
};

class UIBattleRecommendPopup : public FComponent
{
	FIELDS(UIBattleRecommendPopup, kTab, kFigureTex, kCharRoot, kRecommendUnitSlotList, kTeamRoot, kTeamUnitList, kDescScroll,
		kDescArrow, kTeamDescLabel, kTeamSetBtn)
	OPERATIONS(UIBattleRecommendPopup, OnClick_SetTeam)

public:
	using SetTeam = std::function<void(const std::vector<UnitRef>&)>;
	/// For a stage with advice. Without advice of both kinds there are no tabs.
	void SetData(PlanRef plan, SetTeam setTeam);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	void ArrangeCards(int count);
	std::vector<UnitRef> OwnedTeam() const;
	void OnClick_SetTeam();

	FTab* kTab = nullptr;
	Picture* kFigureTex = nullptr;
	Object *kCharRoot = nullptr, *kTeamRoot = nullptr, *kDescArrow = nullptr;
	std::vector<UIRecommendUnitSlot*> kRecommendUnitSlotList;
	std::vector<UIRecommendTeamUnit*> kTeamUnitList;
	ScrollView* kDescScroll = nullptr;
	Label* kTeamDescLabel = nullptr;
	Button* kTeamSetBtn = nullptr;
	PlanRef _plan;
	std::vector<int> _recommendUnitTIDList, _recommendTeamTIDList;
	SetTeam _setTeam;
};

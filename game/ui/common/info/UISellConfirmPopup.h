/// The last step before units or artifacts leave the account. A sale first shows what it brings. Whoever the player would miss
/// has a question apart, which shows him, also before he is used up as material.
#pragma once

#include "engine/task/Task.h"
#include "game/rules/Growth.h"
#include "game/rules/Missed.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/ArtifactData.h"
#include "game/state/UnitData.h"

#include <functional>

class Picture;
class UIItemListSlot;

/// The callback for a popup that shows what was sold: closes it.
std::function<void()> CloseAfterSale(FComponent& popup);

/// Asks before the materials that the player would miss are used up, and each time before a pupil is, since "material" does not
/// say that he leaves. True at once if there is nothing to ask, as for puddings.
TaskOf<bool> AskToLetGo(GrowthStep step, std::vector<MaterialSlotData> materials);

/// A unit or an artifact, with the reason why it would be missed. Template: Slot/MissedListSlot.
class UIMissedListSlot : public FSlot
{
	FIELDS(UIMissedListSlot, kItemSlot, kNameLabel, kReasonLabel)

public:
	void UpdateSlot(int index, const MissedThing& missed);

private:
	UIItemListSlot* kItemSlot = nullptr;
	Label *kNameLabel = nullptr, *kReasonLabel = nullptr;
};

class UISellConfirmPopup : public FComponent
{
	FIELDS(UISellConfirmPopup, kShopObj, kTrainingObj, kTrainedTex, kSaleObj, kWarningLabel, kGoldLabel, kHonorObj, kHonorLabel,
		kMissedObj, kQuestionLabel, kMissedFList, kLetGoBtn)
	OPERATIONS(UISellConfirmPopup, OnClick_Confirm, OnClick_LetGo)

public:
	// The opener has checked the locks. The callback runs after a successful sale.
	void SetData_Unit(std::vector<UnitRef> units, std::function<void()> callback);
	void SetData_Artifact(std::vector<ArtifactRef> cores, std::function<void()> callback);
	/// Only asks. The callback runs if the player lets them go. Without a unit in the step, several need them.
	void SetData_Material(std::vector<MissedThing> missed, std::function<void()> callback, const GrowthStep& step = {});

	void InitData() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	enum class eKind
	{
		Units,
		Artifacts,
		Material,
	};

	std::string KindName() const;
	std::string Verb() const;
	std::string Title() const;
	void ShowSale();
	std::vector<MissedThing> FindMissed() const;
	void OnClick_Confirm();
	void OnClick_LetGo();
	Task Sell();

	Object *kShopObj = nullptr, *kTrainingObj = nullptr; // the picture says what this is about
	Picture* kTrainedTex = nullptr;
	Object *kSaleObj = nullptr, *kMissedObj = nullptr;
	Label *kWarningLabel = nullptr, *kGoldLabel = nullptr, *kHonorLabel = nullptr, *kQuestionLabel = nullptr;
	Object* kHonorObj = nullptr;
	FList* kMissedFList = nullptr;
	Button* kLetGoBtn = nullptr;
	eKind _kind = eKind::Units;
	std::vector<UnitRef> _unitList;
	GrowthStep _step; // what they are used for
	std::vector<ArtifactRef> _artifactList;
	std::vector<MissedThing> _missedList; // a sale fills it when its price is accepted
	std::function<void()> _callBack;
};

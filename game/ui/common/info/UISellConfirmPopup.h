/// The last step before units or artifacts are sold: what they bring, and a warning if anything precious is among them.
#pragma once

#include "engine/task/Task.h"
#include "game/screens/FComponent.h"
#include "game/state/ArtifactData.h"
#include "game/state/UnitData.h"

#include <functional>

/// The callback for a popup that shows what was sold: closes it.
std::function<void()> CloseAfterSale(FComponent& popup);

class UISellConfirmPopup : public FComponent
{
	FIELDS(UISellConfirmPopup, kWarningLabel, kGoldLabel, kHonorObj, kHonorLabel)
	OPERATIONS(UISellConfirmPopup, OnClick_Confirm)

public:
	// The opener has checked the locks. The callback runs after a successful sale.
	void SetData_Unit(std::vector<UnitRef> units, std::function<void()> callback);
	void SetData_Artifact(std::vector<ArtifactRef> cores, std::function<void()> callback);

	void Renewal() override;

private:
	bool HasPrecious() const;
	Task OnClick_Confirm();

	Label *kWarningLabel = nullptr, *kGoldLabel = nullptr, *kHonorLabel = nullptr;
	Object* kHonorObj = nullptr;
	bool _sellsUnits = false;
	std::vector<UnitRef> _unitList;
	std::vector<ArtifactRef> _artifactList;
	std::function<void()> _callBack;
};

/// For developers: stages one unit as its introduction does, to try out GachaUnitInfo. dravix --scene GachaIntroTest
///
/// Z and C show the two variants, S writes the pose into the loaded settings and logs it, R goes back to them.
#pragma once

#include "game/characters/model/DravixUnit.h"

struct cGachaInfoData;

class TestGachaIntroManager : public Component
{
	FIELDS(TestGachaIntroManager, kDirectionalLight, kUnitRoot, kRndObjList, TID)
	OPERATIONS(TestGachaIntroManager, OnClick_Variant, OnClick_NextUnit, TurnUnit, TurnLight, SaveInfo, ResetInfo)

public:
	void StartTest(int tid, int rndIndex);
	bool HasUnit() const { return static_cast<bool>(_curUnit); }
	void SaveInfo();
	void ResetInfo();

private:
	void OnFrame() override;
	void OnClick_Variant(int rndIndex) { StartTest(TID, rndIndex); }
	void OnClick_NextUnit();
	void TurnUnit(int degrees);
	void TurnLight(int degrees) { kDirectionalLight->Owner().Turn(kUp, static_cast<float>(degrees)); }
	Task StartDirector(int tid);
	void SetRndObject();
	/// Of the present variant; null for a unit without an entry.
	cGachaInfoData* FindData(int tid) const;

	Light* kDirectionalLight = nullptr;
	Object* kUnitRoot = nullptr;
	std::vector<Object*> kRndObjList; // a decoration for each variant
	int TID = 0;

	int _rndIndex = 0;
	Ref<DravixUnit> _curUnit;
	TaskSlot _load, _animation;
};

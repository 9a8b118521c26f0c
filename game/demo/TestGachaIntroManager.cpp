/*
 * Puts one unit on a stage, in the pose and with the animations that its entry in the loaded
 * settings holds for the chosen variant. StartTest either loads another unit through StartDirector
 * or only poses the present one again; both ways end in ResetInfo and SetRndObject. SaveInfo
 * writes the pose back into the same entry, so a later ResetInfo returns to what was saved last.
 */
#include "game/demo/TestGachaIntroManager.h"

#include "engine/device/Input.h"
#include "game/characters/Spawn.h"
#include "game/ui/summon/GachaDirectors.h"

// Points into the loaded table itself, which is how SaveInfo can change it. Variant 0 is HighData,
// and any other index is MiddleData.
cGachaInfoData* TestGachaIntroManager::FindData(int tid) const
{
	auto& units = GameInfo::Mutable().GachaUnitInfo.kGachaUnitList;
	const auto found = std::ranges::find(units, tid, &cGachaUnitInfo::UnitTID);
	return found == units.end() ? nullptr : _rndIndex == 0 ? &found->HighData : &found->MiddleData;
}

void TestGachaIntroManager::StartTest(int tid, int rndIndex)
{
	// Set first, because FindData and SetRndObject choose the variant by it.
	_rndIndex = rndIndex;
	if (!HasUnit() || _curUnit->UnitTableData()->ID != tid)
	{
		_load.Start(StartDirector(tid));
		return;
	}
	ResetInfo();
	SetRndObject();
}

Task TestGachaIntroManager::StartDirector(int tid)
{
	while (!FManager::Instance().IsInit()) // which loads the tables
		co_await NextFrame();
	const UnitRow* row = GameInfo::Instance().GameTable->FindUnit(tid);
	// The other methods dereference FindData for the present unit without a check. They may,
	// because a unit without an entry is turned away here.
	if (!row || !FindData(tid))
		co_return;
	if (HasUnit())
		_curUnit->Owner().DestroyNow();
	_curUnit = co_await CreateDravixUnitAsync(*row, 0, false);
	if (!HasUnit())
		co_return;
	ResetInfo();
	SetRndObject();
}

void TestGachaIntroManager::SetRndObject()
{
	// Leaves just the decoration of the present variant on, and none if the list has no place for
	// the index.
	for (size_t i = 0; i < kRndObjList.size(); i++)
		kRndObjList[i]->SetActive(static_cast<int>(i) == _rndIndex);
	const cGachaInfoData& data = *FindData(_curUnit->UnitTableData()->ID);
	_animation.Start(UnitPlayAni(_curUnit, data.BeforeAnim, data.AfterAnim));
}

void TestGachaIntroManager::SaveInfo()
{
	if (!HasUnit())
		return;
	const Object& model = _curUnit->Owner();
	cGachaInfoData& data = *FindData(_curUnit->UnitTableData()->ID);
	data.LightRot = kDirectionalLight->Owner().LocalEuler();
	data.UnitRot = model.LocalEuler();
	data.AddPosition = model.LocalPosition();
	// One number stands for the whole scale, so only x is kept.
	data.Scale = model.LocalScale().x;
	// At most two decimals, so 0.126 is logged as 0.13. Only the two rotations are logged;
	// position and scale go into the settings alone.
	const auto json = [](const Vec3& v) { return Format("[{0:0.##}, {1:0.##}, {2:0.##}]", v.x, v.y, v.z); };
	Log::Info(Format(R"("UnitRot": {0}, "LightRot": {1})", json(data.UnitRot), json(data.LightRot)));
}

void TestGachaIntroManager::ResetInfo()
{
	if (HasUnit())
		StageUnit(*_curUnit, *kUnitRoot, *kDirectionalLight, *FindData(_curUnit->UnitTableData()->ID));
}

void TestGachaIntroManager::OnClick_NextUnit()
{
	const auto& units = GameInfo::Mutable().GachaUnitInfo.kGachaUnitList;
	if (units.empty())
		return;
	// The remainder leads from the last unit back to the first: with three units, place 2 gives 3
	// % 3 = 0.
	const auto place = static_cast<size_t>(std::ranges::find(units, TID, &cGachaUnitInfo::UnitTID) - units.begin());
	TID = units[(place + 1) % units.size()].UnitTID;
	StartTest(TID, _rndIndex);
}

void TestGachaIntroManager::TurnUnit(int degrees)
{
	if (HasUnit())
		_curUnit->Owner().Turn(kUp, static_cast<float>(degrees));
}

void TestGachaIntroManager::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	// The keys work only once a unit stands on the stage.
	if (!HasUnit())
		return;
	if (input.WentDown(eKey::S))
		SaveInfo();
	else if (input.WentDown(eKey::R))
		ResetInfo();
	else if (input.WentDown(eKey::Z))
		StartTest(TID, 0);
	else if (input.WentDown(eKey::C))
		StartTest(TID, 1);
}

/*
 * Finds the templates of weapons and props, instantiates them and hangs them on bones. Each goes
 * through Create, which prepares the piece, and Hang, which looks up the bone in the AniEvent on
 * the same object; that one must exist and know its bones by then. Finished pieces are kept in two
 * lists, props apart from the rest, and a new set first destroys the old one of its kind.
 */
#include "game/characters/model/CostumeUnit.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/characters/events/AniEvent.h"
#include "game/services/ResourceMgr.h"

static constexpr int kPropsPerWeapon = 10;

bool UsesFullModels() { return FSaveData::Instance().GetValueToBoolean(eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL, true); }

std::string FindModelTemplate(const std::string& path, bool reduced)
{
	const auto exists = [](const std::string& address) { return !AddressableMgr::Instance().NewestOf(address).empty(); };
	// A missing reduced variant is no failure: the full template is tried next, and only a model
	// with neither gives an empty address.
	if (reduced && exists(path + "_LOD1.prefab"))
		return path + "_LOD1.prefab";
	return exists(path + ".prefab") ? path + ".prefab" : std::string();
}

std::string WeaponPath(std::string_view bundleName, std::string_view stem, eWeaponModel slot)
{
	return std::string(bundleName).append("/Weapon/Prefab/").append(stem).append("_").append(EnumName(slot));
}

std::vector<std::string> FindWeaponTemplates(std::string_view bundleName, std::string_view stem)
{
	std::vector<std::string> found;
	// An empty stem skips the loop, and a slot without a template is passed over, so a weapon with
	// a single model yields one address.
	for (int slot = 0; !stem.empty() && slot <= static_cast<int>(eWeaponModel::R3); ++slot)
	{
		std::string address = FindModelTemplate(WeaponPath(bundleName, stem, static_cast<eWeaponModel>(slot)), !UsesFullModels());
		if (!address.empty())
			found.push_back(std::move(address));
	}
	return found;
}

static std::vector<AttachObject*> Alive(const std::vector<Ref<AttachObject>>& pieces)
{
	std::vector<AttachObject*> alive;
	for (const Ref<AttachObject>& piece : pieces)
		if (piece)
			alive.push_back(piece.Get());
	return alive;
}

std::vector<AttachObject*> CostumeUnit::AttachObjList() const { return Alive(_attached); }

std::vector<AttachObject*> CostumeUnit::PropObjList() const { return Alive(_props); }

AttachObject* CostumeUnit::Create(const std::string& address)
{
	Object* object = ResourceMgr::Instance().CreateAsset(address, Application::Instance().ResType(), &Owner());
	AttachObject* piece = object != nullptr ? object->Find<AttachObject>() : nullptr;
	if (piece == nullptr)
	{
		Log::Error("'" + address + "' is missing or has no AttachObject.");
		if (object != nullptr)
			object->DestroyNow();
		return nullptr;
	}
	// Does nothing if activation has prepared the piece already; otherwise an inactive one would
	// be hung without its materials collected.
	piece->Prepare();
	// Prepare has already applied a weapon name. Other pieces lose their affixes here:
	// "prf_sword_R1(Clone)" becomes "sword_R1".
	if (piece->kWeaponName.empty())
		object->SetName(piece->GetModelName());
	return piece;
}

bool CostumeUnit::Hang(AttachObject& piece, const std::string& boneName) const
{
	Object* bone = Owner().Find<AniEvent>()->GetBoneByName(boneName);
	// The piece itself can come back as the bone when PropItem has just registered it under that
	// name, and it cannot be its own parent.
	if (bone == nullptr || bone == &piece.Owner())
	{
		Log::Error("'" + Owner().Path() + "' has no bone '" + boneName + "' for '" + piece.Owner().Name() + "'.");
		// After false the piece is gone, so callers must return without touching it.
		piece.Owner().DestroyNow();
		return false;
	}
	piece.Owner().SetParentLocally(bone);
	return true;
}

void CostumeUnit::AttachItem(const std::string& address, const std::string& boneName, bool wake, bool show)
{
	AttachObject* piece = Create(address);
	if (piece == nullptr || !Hang(*piece, boneName.empty() ? piece->kBoneName : boneName))
		return;
	Object& object = piece->Owner();
	if (piece->kInitTrans)
		object.ResetLocalPose();
	for (const Ref<Object>& effect : piece->effects)
		if (effect)
			effect->SetActive(wake);
	if (piece->IsClothWeapon())
		piece->SetClothCollider(Owner().FindAllInTree<SpringCollider>(true));
	ChangeLayer(object, Owner().Layer());
	object.SetActive(show);
	_attached.push_back(piece);
}

void CostumeUnit::SetWeaponAttachTableData(std::string_view bundleName, std::string_view stem, bool wake, bool show)
{
	// The old weapons go even if the new stem is empty, so an empty stem just disarms the
	// character and logs nothing.
	RemoveAttachItem(eAttachSlot::WEAPON);
	const std::vector<std::string> addresses = FindWeaponTemplates(bundleName, stem);
	if (addresses.empty() && !stem.empty())
		Log::Error("There is no weapon '" + std::string(stem) + "' in '" + std::string(bundleName) + "/Weapon/Prefab'.");
	for (const std::string& address : addresses)
		AttachItem(address, {}, wake, show);
}

void CostumeUnit::SetWeaponAttachStoryUnit(
	const std::vector<std::string>& paths, const std::vector<std::string>& boneNames, bool show)
{
	RemoveAttachItem(eAttachSlot::WEAPON);
	for (std::size_t i = 0; i < paths.size(); ++i)
		AttachItem(paths[i], i < boneNames.size() ? boneNames[i] : std::string(), true, show);
}

void CostumeUnit::PropItem(const std::string& address)
{
	AttachObject* piece = Create(address);
	if (piece == nullptr)
		return;
	if (!piece->kWeaponName.empty())
		Owner().Find<AniEvent>()->ChangeBone(piece->kWeaponName, piece->Owner());
	if (!Hang(*piece, piece->kBoneName))
		return;
	// Props sit exactly on their bone, whatever kInitTrans says.
	piece->Owner().ResetLocalPose();
	ChangeLayer(piece->Owner(), Owner().Layer(), MaskOf(eLayer::Effect, eLayer::BoneEffect));
	_props.push_back(piece);
}

void CostumeUnit::SetPropAttachObjects(const std::string& bundleName, int tableID, int weaponIndex)
{
	RemoveAttachItem(eAttachSlot::PROP);
	const std::string stem =
		bundleName + "/Prop/Prefab/prf_prop_" + std::to_string(tableID) + "_" + std::to_string(weaponIndex) + "_";
	// Tries ten numbers and tolerates gaps: table 12 with weapon 3 looks for names from
	// "prf_prop_12_3_0" to "prf_prop_12_3_9".
	for (int i = 0; i < kPropsPerWeapon; ++i)
		if (const std::string address = FindModelTemplate(stem + std::to_string(i), !UsesFullModels()); !address.empty())
			PropItem(address);
	// The second call passes 0, so it cannot recurse further when there are no props at all.
	if (_props.empty() && weaponIndex != 0)
		SetPropAttachObjects(bundleName, tableID, 0);
}

void CostumeUnit::RemoveAttachItem(eAttachSlot slot)
{
	std::vector<Ref<AttachObject>>& pieces = slot == eAttachSlot::PROP ? _props : _attached;
	// Walks a separate list of pointers while the objects are destroyed. The references left
	// empty, including those of pieces that went elsewhere, are then erased together.
	for (AttachObject* piece : Alive(pieces))
		if (slot == eAttachSlot::PROP || piece->kSlotType == slot)
			piece->Owner().DestroyNow();
	std::erase_if(pieces, [](const Ref<AttachObject>& piece) { return !piece; });
}

AttachObject* CostumeUnit::GetAttachObject(eAttachSlot slot) const
{
	for (AttachObject* piece : AttachObjList())
		if (piece->kSlotType == slot)
			return piece;
	return nullptr;
}

void CostumeUnit::ShowAttachedObject(bool show) const
{
	for (AttachObject* piece : AttachObjList())
	{
		// Switches on skinned renderers that were disabled by themselves, which activating the
		// object alone would not do.
		piece->EnableRenderer();
		piece->Owner().SetActive(show);
	}
}

void CostumeUnit::HoldAttachObject(bool hold) const
{
	// The sense is reversed: true here means following the bone, while true in SetHold means
	// pinned in the world.
	for (AttachObject* piece : AttachObjList())
		piece->SetHold(!hold);
}

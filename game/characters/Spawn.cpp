/*
 * Turns unit, boss and story model names into asset addresses, loads those assets and builds the
 * character's tree from them. The immediate path goes straight to Assemble; the asynchronous one
 * first waits for PreloadCharacter, which loads the model, the event root and the weapon pieces
 * side by side. Assemble joins model and root, and a null root in its result passes through Add
 * and Initialized, so a failed spawn reaches the caller as a null unit.
 */
#include "game/characters/Spawn.h"

#include "engine/animation/FigureView.h"
#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

// Members are initialized in the order of their declaration: bundle is cut from model and aniEvent
// from bundle, so that order in the struct must stay. The row constructors then overwrite
// aniEvent.
FigureSource::FigureSource(std::string modelPath)
	: model(std::move(modelPath)), bundle(GetFolderFromPath(model)), aniEvent(ToLower(bundle))
{
}

FigureSource::FigureSource(const UnitRow& row, int weaponTID) : FigureSource(row.Model.Str())
{
	aniEvent = row.AniEvent.Str();
	weapon = WeaponStemOf(row, weaponTID);
}

FigureSource::FigureSource(const BossRow& row) : FigureSource(row.Model.Str())
{
	aniEvent = row.AniEvent.Str();
	weapon = row.Weapon.Str();
}

static std::string RootAddress(const FigureSource& source) { return source.bundle + "/Anievent/" + source.aniEvent + ".prefab"; }

static SpawnedFigure Assemble(const FigureSource& source, const std::string& modelAddress, bool withRoot, eLayer layer)
{
	ResourceMgr& resources = ResourceMgr::Instance();
	const eResourceLoadType group = Application::Instance().ResType();
	Object* model = modelAddress.empty() ? nullptr : resources.CreateAsset(modelAddress, group);
	if (model == nullptr)
	{
		Log::Error("There is no character model '" + source.model + ".prefab'.");
		return {};
	}
	Object* root = withRoot ? resources.CreateAsset(RootAddress(source), group) : model;
	if (root == nullptr)
	{
		Log::Error("There is no animation event root '" + RootAddress(source) + "'.");
		// The model was already created, so without this a failed spawn would leave it behind.
		model->DestroyNow();
		return {};
	}
	if (withRoot)
		model->SetParentLocally(root);
	// Position and rotation go back to zero, while the model keeps its own scale.
	model->SetLocalPose(Vec3(0), Quat(), model->LocalScale());
	ChangeLayer(*root, layer, MaskOf(eLayer::Effect, eLayer::BoneEffect));
	return { root, modelAddress };
}

SpawnedFigure SpawnFigure(const FigureSource& source, eLayer layer)
{
	// Stricter than ModelAddress: the reduced template is taken only in test mode. The root is
	// required here too, whatever HasRoot would say.
	const bool reduced = !UsesFullModels() && GameInfo::Instance().GameConfig.TestMode;
	return Assemble(source, FindModelTemplate(source.model, reduced), true, layer);
}

/// The models that a template shows, read from an inactive copy, in which no view builds.
static std::vector<std::string> ModelsOf(const Template& figure, World& world)
{
	Object& probe = world.Create("Preload");
	probe.SetActive(false);
	std::vector<std::string> models;
	for (const FigureView* view : figure.Build(world, &probe).FindAllInTree<FigureView>(true))
		for (const std::string& address : { view->model, view->clips })
			if (!address.empty())
				AddUnique(models, address);
	probe.DestroyNow();
	return models;
}

// Both strings are taken by value, since the task can still run when the loop that passes them has
// moved on.
static Task PreloadModel(std::string model, std::string holder)
{
	World& world = World::Current();
	const std::shared_ptr<Figure> figure = co_await FigureView::Preload(world, model);
	// Looked up only after the wait, as the holder may have been released meanwhile; then nothing
	// is attached. The count keeps a figure from being listed twice under one holder.
	const LoadGroups::Record* record = world.Get<Assets>().Groups().Find(holder);
	if (figure && record != nullptr && std::ranges::count(record->assets, figure, &Asset::Object) == 0)
		AddressableMgr::Instance().AddDicAsset(holder, static_cast<eResourceLoadType>(record->group), figure);
}

Task PreloadFigure(std::string address) { return PreloadFigure(std::move(address), Application::Instance().ResType()); }

Task PreloadFigure(std::string address, eResourceLoadType group)
{
	// The template has to come first, because only its views tell which models to load.
	const auto figure = co_await ResourceMgr::Instance().LoadAssetAsync<Template>(address, group);
	if (figure == nullptr)
		co_return;
	std::vector<Task> loads;
	for (const std::string& model : ModelsOf(*figure, World::Current()))
		loads.push_back(PreloadModel(model, address));
	co_await All(std::move(loads));
}

static bool HasRoot(const FigureSource& source)
{
	int number = 0;
	// A path that starts with "1203_" is looked up as 1203; without an underscore the whole path
	// is parsed.
	TryParseInt(source.model.substr(0, source.model.find('_')), number);
	return std::ranges::count(GameInfo::Instance().GameConfig.TestBookUnitList, number) == 0;
}

static std::string ModelAddress(const FigureSource& source) { return FindModelTemplate(source.model, !UsesFullModels()); }

Task PreloadCharacter(FigureSource source, eResourceLoadType group)
{
	const std::string modelAddress = ModelAddress(source);
	if (modelAddress.empty())
		co_return;
	std::vector<Task> loads;
	loads.push_back(PreloadFigure(modelAddress, group));
	if (HasRoot(source))
		loads.push_back(PreloadFigure(RootAddress(source), group));
	for (const std::string& piece : FindWeaponTemplates(source.bundle, source.weapon))
		loads.push_back(PreloadFigure(piece, group));
	co_await All(std::move(loads));
}

TaskOf<SpawnedFigure> SpawnFigureAsync(FigureSource source, eLayer layer)
{
	// What is preloaded and what is assembled must follow from the same address and the same
	// HasRoot answer, or Assemble would ask for an asset that the wait did not cover.
	const std::string modelAddress = ModelAddress(source);
	co_await PreloadCharacter(source, Application::Instance().ResType());
	co_return Assemble(source, modelAddress, HasRoot(source), layer);
}

static DravixUnit* Initialized(DravixUnit* unit, const UnitRow& row, int weaponTID, bool loadEffect)
{
	if (unit != nullptr)
		unit->InitBase(row, weaponTID, loadEffect);
	return unit;
}

static DravixUnit* Initialized(DravixUnit* unit, const BossRow& row, bool loadEffect)
{
	if (unit != nullptr)
	{
		unit->InitBoss(row, loadEffect);
		unit->SetShadow();
		unit->SetAudioSource();
	}
	return unit;
}

DravixUnit* CreateDravixUnit(const UnitRow& row, int weaponTID, bool loadEffect)
{
	return Initialized(CreateOwner<DravixUnit>(FigureSource(row, weaponTID), eLayer::Player), row, weaponTID, loadEffect);
}

DravixUnit* CreateDravixUnit(const BossRow& row, bool loadEffect)
{
	return Initialized(CreateOwner<DravixUnit>(FigureSource(row), eLayer::Player), row, loadEffect);
}

// The row is kept by reference across the wait, so it must outlive the task as well as the unit.
TaskOf<DravixUnit*> CreateDravixUnitAsync(const UnitRow& row, int weaponTID, bool loadEffect)
{
	DravixUnit* unit = co_await CreateOwnerAsync<DravixUnit>(FigureSource(row, weaponTID), eLayer::Player);
	co_return Initialized(unit, row, weaponTID, loadEffect);
}

TaskOf<DravixUnit*> CreateDravixUnitAsync(const BossRow& row, bool loadEffect)
{
	DravixUnit* unit = co_await CreateOwnerAsync<DravixUnit>(FigureSource(row), eLayer::Player);
	co_return Initialized(unit, row, loadEffect);
}

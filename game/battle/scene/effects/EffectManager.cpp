/*
 * Keeps pools of ready-made effects and projectiles and plays them on units. There are three kinds
 * of pool: effects of the table, keyed by timing, type and ID, target effects by name, and
 * projectiles by name and weapon. Loading fills a pool with instances parented to this object;
 * playing picks one, places it and starts it, and a timer or an explicit stop gives it back. An
 * entry's target marks it as taken, even while its instance is hidden. Release must stop the
 * timers before it drops the pools.
 */
#include "game/battle/scene/effects/EffectManager.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/battle/scene/effects/EffectPoints.h"
#include "game/battle/scene/effects/Projectile.h"
#include "game/characters/events/EffectPlayback.h"
#include "game/characters/model/DravixUnit.h"
#include "game/characters/rendering/EffectComponents.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"

// Table rows get this many instances at once, while for target effects it is the limit up to which
// a pool grows.
static constexpr std::size_t kLoadEffectMaxCnt = 10;
static constexpr std::size_t kLoadProjectMaxCnt = 20;
static constexpr std::size_t kLoadProjectMinCnt = 4;

// Loading ---------------------------------------------------------------------------------------------------------------

static std::string WithoutPrefixes(std::string_view text)
{
	return Replace(Replace(text, "/Resources.AssetBundle/", ""), "/Resources.AssetBundle_Unit/", "");
}

static std::string StemOf(std::string_view address) { return std::string(GetStringFirstIndexOf(GetNameFromPath(address), '.')); }

/// How many instances one more request adds to a pool.
static std::size_t Growth(std::size_t size, std::size_t limit) { return size == 0 ? kLoadProjectMinCnt : size < limit ? 1 : 0; }

/// The pupil whose model lies in the same bundle; null for what units share.
static const UnitRow* OwnerOf(std::string_view address)
{
	// A unit owns an asset if its model lies in exactly the same folder; the first such row
	// counts.
	const std::string_view bundle = GetFolderFromPath(address);
	return GameInfo::Instance().GameTable->Units.First(
		[bundle](const UnitRow& row) { return GetFolderFromPath(row.Model) == bundle; });
}

static std::string ProjectileKey(const std::string& name, int weaponTID)
{
	// "Arrow" with weapon 12 becomes "Arrow_12"; with weapon 0 it stays "Arrow". Loading and
	// firing must both build the key here, or the pool is not found.
	return weaponTID > 0 ? name + "_" + std::to_string(weaponTID) : name;
}

static bool IsSceneWithoutBattle()
{
	const eSceneType scene = Application::Instance().SceneType;
	return scene == eSceneType::Lobby || scene == eSceneType::VisualNovel;
}

void EffectManager::OnCreated()
{
	MonoSingleton::OnCreated();
	KeepAcrossScenes();
}

// An address that failed once is remembered, so the loops that fill pools neither ask for it again
// nor repeat the error until Release. Instances become children of this object, which is how
// Release finds them.
Object* EffectManager::CreateInstance(const std::string& address)
{
	if (_missing.contains(address))
		return nullptr;
	Object* instance = ResourceMgr::Instance().CreateAsset(address, Application::Instance().ResType(), &Owner());
	if (instance == nullptr)
	{
		_missing.insert(address);
		Log::Error("There is no effect '" + address + "'.");
		return nullptr;
	}
	ChangeLayer(*instance, eLayer::Effect);
	return instance;
}

Task EffectManager::LoadEffs()
{
	// Rows with ID 0 are the common ones, to which FindOrCommon falls back.
	return LoadRows([](const EffectTbLRow& row) { return row.TypeInt == 0; });
}

Task EffectManager::LoadEffectList(int typeID, int tableID)
{
	// With typeID 3 and tableID 1001, "Attack" rows are wanted if their TypeInt is 3, and rows of
	// other timings if it is 1001.
	return LoadRows([=](const EffectTbLRow& row) { return row.TypeInt == (row.TimingType == "Attack" ? typeID : tableID); });
}

Task EffectManager::LoadRows(std::function<bool(const EffectTbLRow&)> isWanted)
{
	const auto table = GameInfo::Instance().GameClientTable;
	std::vector<Task> loads;
	// This skips rows that are already loaded. A row that another call is still loading passes,
	// and LoadEffect sorts that out after its wait.
	for (const EffectTbLRow& row : table->EffectTbLs)
		if (isWanted(row) && !_loadedRows.contains(&row))
			loads.push_back(LoadEffect(row));
	co_await All(std::move(loads));
}

Task EffectManager::LoadEffect(const EffectTbLRow& row)
{
	const eResourceLoadType group = Application::Instance().ResType();
	// An empty address marks a row that has only a sound; its pool is made all the same, but
	// without entries.
	const std::string address = row.EffectPrefab.Str().empty() ? "" : WithoutPrefixes(row.EffectPrefab) + ".prefab";
	const std::string soundPath = WithoutPrefixes(row.Sound);
	AudioClipPtr clip;
	if (!soundPath.empty())
		clip = co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(soundPath, group);

	// Nothing is made before the last wait: a cancelled load leaves no half-filled pool, and of two that overlap one counts.
	if (!_loadedRows.insert(&row).second)
		co_return;
	// The path goes into the same set as missing effects, so rows that share a missing sound
	// report it once.
	if (!soundPath.empty() && !clip && _missing.insert(soundPath).second)
		Log::Error("There is no sound '" + soundPath + "' for the effect '" + row.TypeString.Str() + "'.");
	const RowKey key{ GetEnumByString<eEffectTimingType>(row.TimingType), row.TypeString.Str(), row.TypeInt };
	// If another row has already made this pool, its sound and delay stay, and this row adds its
	// own instances to it.
	RowPool& pool = _dicEffectList.try_emplace(key, RowPool{ clip, soundPath, row.SndType, row.Delay, {} }).first->second;
	for (std::size_t i = 0; i < kLoadEffectMaxCnt && !address.empty(); ++i)
		if (Object* instance = CreateInstance(address))
		{
			// Instances wait inactive, because isFree takes only inactive ones.
			instance->SetActive(false);
			EffectInfo& entry = *pool.entries.emplace_back(std::make_unique<EffectInfo>());
			entry.ParticleObj = instance;
			entry.BoneAttach = row.Attach.Str().empty() ? "Ground" : row.Attach.Str();
			entry.AutoScale = row.Scale == 0;
		}
}

void EffectManager::LoadProjectile(const std::string& path, int weaponTID)
{
	if (path.empty() || IsSceneWithoutBattle() || Application::Instance().SceneType == eSceneType::None)
		return;
	const std::string address = WithoutPrefixes(path);
	const UnitRow* owner = OwnerOf(address);
	// A projectile outside the units' folders is stored without a weapon, under the plain name
	// that PlayProjectile tries second.
	auto& pool = _dicProjectile[ProjectileKey(StemOf(address), owner != nullptr ? weaponTID : 0)];
	// The first request makes 4 instances and each later one adds 1, so the 17th request reaches
	// 20 and further ones add nothing. The count is taken before the loop, so the growing pool
	// does not change it.
	for (std::size_t count = Growth(pool.size(), kLoadProjectMaxCnt); count > 0; --count)
	{
		Object* instance = CreateInstance(address);
		if (instance == nullptr)
			return;
		Projectile* projectile = instance->Find<Projectile>();
		if (projectile == nullptr)
		{
			// Marking the address makes later requests end in CreateInstance, instead of building
			// and destroying the same prefab again.
			_missing.insert(address);
			Log::Error("'" + address + "' has no Projectile.");
			instance->DestroyNow();
			return;
		}
		projectile->InitWeaponProjectile(GetFolderFromPath(address), owner != nullptr ? WeaponStemOf(*owner, weaponTID) : "");
		pool.push_back(projectile);
	}
}

static std::optional<Vec3> ParseVector(std::string_view text)
{
	const std::vector<std::string_view> parts = Split(text, '|');
	// "1|0|-2" gives (1, 0, -2). Parts after the third are ignored, and fewer than three give no
	// vector.
	if (parts.size() < 3)
		return std::nullopt;
	return Vec3(SafeParse(parts[0]), SafeParse(parts[1]), SafeParse(parts[2]));
}

void EffectManager::LoadTargetEffects(const std::string& text)
{
	if (text.empty() || IsSceneWithoutBattle())
		return;
	const std::string plain = WithoutPrefixes(text);
	// The fields are views into `plain`, which must outlive them. Their order is address,
	// placement, position, rotation, show type and sound.
	std::vector<std::string_view> fields = Split(plain, ',');
	// Padding makes every index below valid. A text with four fields has an empty show type and
	// sound, while one that lacks the position or rotation fails in ParseVector.
	fields.resize(6);
	const std::optional<Vec3> position = ParseVector(fields[2]), rotation = ParseVector(fields[3]);
	if (!position || !rotation)
	{
		Log::Error("The target effect '" + text + "' needs an address, a placement, a position and a rotation.");
		return;
	}
	const sTargetEffect look{ text, GetEnumByString<eAniEvent_TargetEffectType>(fields[1]), StemOf(fields[0]), *position,
		*rotation, GetEnumByString<eAniEvent_ShowType>(fields[4]), StemOf(fields[5]) };
	// The clip is registered under its stem, the name by which PlayTargetEffect asks for it.
	if (!look.sndName.empty())
		SoundManager::Instance().AddAudioClipDic(look.sndName, std::string(fields[5]), eAudioMixerType::Master_SE_Battle_Common);
	auto& pool = _dicTargetEff[look.targetEffName];
	for (std::size_t count = Growth(pool.size(), kLoadEffectMaxCnt); count > 0; --count)
		if (Object* instance = CreateInstance(std::string(fields[0])))
		{
			instance->SetActive(false);
			TargetEffectInfo& entry = *pool.emplace_back(std::make_unique<TargetEffectInfo>());
			entry.ParticleObj = instance;
			// Each entry carries its own look, so texts that differ only in placement or rotation
			// share the pool of one effect name.
			entry.look = look;
		}
}

Projectile* EffectManager::GetProjectile(const sProjectileInfo& info) const
{
	// The name is looked up as given, without adding a weapon. The pool's first instance is
	// returned even if it is in flight.
	const auto pool = _dicProjectile.find(info.projectileName);
	return pool != _dicProjectile.end() && !pool->second.empty() ? pool->second.front().Get() : nullptr;
}

void EffectManager::Release()
{
	// The stop timers point at the entries.
	for (auto& [key, pool] : _dicEffectList)
		for (auto& entry : pool.entries)
			entry->CrStop.Stop();
	for (auto& [name, pool] : _dicTargetEff)
		for (auto& entry : pool)
			entry->CrStop.Stop();
	// Clearing the loaded rows and missing addresses as well lets the next load start afresh.
	_dicEffectList.clear();
	_dicTargetEff.clear();
	_dicProjectile.clear();
	_loadedRows.clear();
	_missing.clear();
	// Going from the last child needs no index to be kept while the list shrinks.
	while (Owner().ChildCount() > 0)
		Owner().Child(Owner().ChildCount() - 1).DestroyNow();
}

// Effects of the table --------------------------------------------------------------------------------------------------

EffectManager::RowPool* EffectManager::FindExact(eEffectTimingType timingType, std::string_view typeStr, int typeID)
{
	const auto pool = _dicEffectList.find({ timingType, std::string(typeStr), typeID });
	return pool != _dicEffectList.end() ? &pool->second : nullptr;
}

EffectManager::RowPool* EffectManager::FindOrCommon(eEffectTimingType timingType, std::string_view typeStr, int typeID)
{
	RowPool* own = FindExact(timingType, typeStr, typeID);
	// A unit without a pool of its own uses the one under ID 0; if that is absent too, the result
	// is null.
	return own != nullptr ? own : FindExact(timingType, typeStr, 0);
}

void EffectManager::PlaySound(const RowPool& pool)
{
	if (pool.SoundClip)
		SoundManager::Instance().PlaySnd(pool.SoundType, pool.SoundClip,
			SoundManager::GetPathToMixerType(pool.SoundPath, eAudioMixerType::Master_SE_Battle_Common), pool.SoundDealy);
}

static bool Loops(const Object& effect)
{
	// An effect without particle systems counts as not looping, so Start gives it a stop timer.
	return std::ranges::any_of(effect.FindAllInTree<ParticleSystem>(true), &ParticleSystem::loops);
}

/// Call it after placing: a burst in world space stays where it was emitted.
void EffectManager::Start(PooledEffect& effect, DravixUnit& target)
{
	// From here on isFree rejects the entry and IsOn finds it for this unit.
	effect.target = &target;
	// PlayTargetEffect may take over an entry that is still playing; its old timer would otherwise
	// cut the new play short.
	effect.CrStop.Stop();
	ChangeLayer(*effect.ParticleObj, eLayer::Effect);
	StartEffect(*effect.ParticleObj);
	// The callback keeps a reference to the entry. Entries are held by pointer, so they stay in
	// place when a pool grows. A looping effect gets no timer and holds its entry until something
	// else frees it.
	if (!Loops(*effect.ParticleObj))
		effect.CrStop = GetWorld().Get<EffectTimers>().RegisterStopEff(*effect.ParticleObj, nullptr, [&effect] { Free(effect); });
}

void EffectManager::Free(PooledEffect& effect)
{
	// The target is cleared first, so the entry lets go of its unit even when the instance is
	// gone.
	effect.target = nullptr;
	if (!effect.ParticleObj)
		return;
	// Without this, an instance used again would still follow the anchor of its last play.
	if (FollowEffect* follow = effect.ParticleObj->Find<FollowEffect>())
		follow->Init(nullptr);
	StopEffImmediate(*effect.ParticleObj);
}

/// An instance that is hidden with its unit is not free: it comes back.
static const auto isFree = [](const auto& entry) {
	return entry->ParticleObj && !entry->ParticleObj->IsActiveSelf() && !entry->target;
};

static auto IsOn(const DravixUnit& unit)
{
	// Hidden instances match too, so an effect hidden with its unit still counts as being on it.
	return [&unit](const auto& entry) { return entry->ParticleObj && entry->target.Get() == &unit; };
}

template <class Entry, class Test>
static Entry* FindEntry(const std::vector<std::unique_ptr<Entry>>& entries, const Test& test)
{
	const auto found = std::ranges::find_if(entries, test);
	return found != entries.end() ? found->get() : nullptr;
}

// Units narrower than 1 count as 1: a width of 0.6 gives scale 1, and 2.5 gives 2.5 on all axes.
static void FitToWidth(Object& effect, const DravixUnit& unit) { effect.SetLocalScale(Vec3(std::max(unit.UnitWidth, 1.0f))); }

float EffectManager::Play(
	DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID, EffectOptions options)
{
	const RowPool* pool = FindOrCommon(timingType, typeStr, typeID);
	if (pool == nullptr)
		return 0;
	// The sound comes before the checks below, so it is heard even if the effect is already on the
	// target or the pool has no free entry.
	if (!options.ignoreSnd)
		PlaySound(*pool);
	// Unless overlapping is asked for, a unit carries one effect of a pool at a time. The result 0
	// tells the caller that there is nothing to wait for.
	if (options.ignoreEffect || (!options.overlab && FindEntry(pool->entries, IsOn(target)) != nullptr))
		return 0;
	EffectInfo* entry = FindEntry(pool->entries, isFree);
	if (entry == nullptr)
		return 0;

	Object& effect = *entry->ParticleObj;
	// Both side names lead to the centre of the target's own side. Any other name is looked up as
	// a point on the target, and an unknown one puts the effect at the origin.
	if (entry->BoneAttach == "EnemyRoot" || entry->BoneAttach == "AllyRoot")
		effect.SetPosition(SideCenterOf(target));
	else if (entry->BoneAttach == "Ground")
		effect.SetPosition(target.Owner().Position());
	else
		effect.SetPosition(PointOn(target, entry->BoneAttach).value_or(Vec3(0)));
	effect.SetForward(target.Owner().Forward());
	if (entry->AutoScale)
		FitToWidth(effect, target);
	Start(*entry, target);
	return EffectDuration(effect);
}

void EffectManager::PlayBuffTypeEffect(DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID)
{
	const RowPool* pool = FindOrCommon(timingType, typeStr, typeID);
	if (pool == nullptr)
		return;
	PlaySound(*pool);
	EffectInfo* entry = FindEntry(pool->entries, isFree);
	// If the target already carries an effect of this pool, the sound has played again but no
	// second instance starts.
	if (entry == nullptr || FindEntry(pool->entries, IsOn(target)) != nullptr)
		return;

	// If the unit has no such bone, the effect follows the unit itself.
	Object* bone = target.GetBoneByName(entry->BoneAttach);
	Object& anchor = bone != nullptr ? *bone : target.Owner();
	Object& effect = *entry->ParticleObj;
	effect.SetPosition(anchor.Position());
	// Play places an effect once; here it goes on following the anchor, until Free detaches it.
	effect.GetOrAdd<FollowEffect>().Init(&anchor);
	if (entry->AutoScale)
		FitToWidth(effect, target);
	Start(*entry, target);
	if (timingType == eEffectTimingType::BuffType) // it stays, also if it is made of sprites and tweens alone
		entry->CrStop.Stop();
}

void EffectManager::StopBuffTypeEffect(DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID)
{
	const RowPool* pool = FindExact(timingType, typeStr, typeID);
	if (EffectInfo* entry = pool != nullptr ? FindEntry(pool->entries, IsOn(target)) : nullptr)
	{
		// The timer is cancelled before freeing, so that it cannot fire later for an entry that is
		// no longer in use.
		entry->CrStop.Stop();
		Free(*entry);
	}
}

void EffectManager::ChangeLayerBuffTypeEffect(
	int layer, DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID)
{
	if (const RowPool* pool = FindExact(timingType, typeStr, typeID))
		for (const auto& entry : pool->entries)
			if (IsOn(target)(entry))
				ChangeLayer(*entry->ParticleObj, layer);
}

void EffectManager::VisibleBuffEffect(const DravixUnit& owner, bool show)
{
	// This goes through all pools of the table, not just those of buffs.
	for (const auto& [key, pool] : _dicEffectList)
		for (const auto& entry : pool.entries)
		{
			if (!IsOn(owner)(entry))
				continue;
			entry->ParticleObj->SetActive(show);
			// An effect with a running timer is given up when hidden. One without a timer keeps
			// its target, so nobody else can take it, and the next call with `show` brings it
			// back.
			if (!show && entry->CrStop.IsRunning())
			{
				entry->CrStop.Stop();
				Free(*entry);
			}
		}
}

void EffectManager::StopAll()
{
	// Only effects of the table are hidden; target effects and projectiles go on.
	for (const auto& [key, pool] : _dicEffectList)
		for (const auto& entry : pool.entries)
			if (entry->ParticleObj)
				entry->ParticleObj->SetActive(false);
}

// Target effects and projectiles ----------------------------------------------------------------------------------------

static bool IsForThatSide(eAniEvent_ShowType type, const DravixUnit& sender, const DravixUnit& target)
{
	using enum eAniEvent_ShowType;
	// The enemy types need a target on the other side and the ally types one on the sender's side;
	// the rest suit both.
	if (type == Enemy_FollowOwnerRot || type == Enemy_Rnd)
		return !AreOnSameSide(sender, target);
	return (type != Ally_FollowOwnerRot && type != Ally_Rnd) || AreOnSameSide(sender, target);
}

static std::optional<Vec3> PlacementPoint(eAniEvent_TargetEffectType type, const DravixUnit& sender, const DravixUnit& target)
{
	using enum eAniEvent_TargetEffectType;
	switch (type)
	{
	case HitPos:
		return PointOn(target, "HitPos");
	case HpBar:
		return PointOn(target, "HpBar");
	case Ground:
		// The model can stand apart from its unit's root, so its own position is preferred where
		// there is one.
		return (target.GetAniEvent() != nullptr ? target.GetAniEvent()->Owner() : target.Owner()).Position();
	case Head:
		return HeadOf(sender);
	case Sender_HitPos:
		return PointOn(sender, "HitPos");
	case Sender_HpBar:
		return PointOn(sender, "HpBar");
	case Sender_Ground:
		return sender.Owner().Position();
	case Enemy_Center:
		return SideCenterOf(target);
	case NONE:
	case _Sender_Start_:
	case _Enemy_Start:
		break;
	}
	// The caller then starts from the origin, so the added position alone places the effect.
	return std::nullopt;
}

static Quat RotationOf(const sTargetEffect& look, const DravixUnit& sender, Random& random)
{
	using enum eAniEvent_ShowType;
	switch (look.showType)
	{
	case FollowOwnerRot:
	case Enemy_FollowOwnerRot:
	case Ally_FollowOwnerRot:
		// The added rotation is not used for these types.
		return sender.Owner().Rotation();
	case Rnd:
	case Enemy_Rnd:
	case Ally_Rnd:
		// Each axis has its own random factor, so an added rotation of (0, 90, 0) varies the
		// second angle and leaves the others at 0.
		return FromEuler(look.addedRotation * Vec3(random.Float(), random.Float(), random.Float()));
	case NONE:
		break;
	}
	return FromEuler(look.addedRotation);
}

void EffectManager::PlayTargetEffect(std::string_view effName, DravixUnit& sender, DravixUnit& target)
{
	const auto pool = _dicTargetEff.find(effName);
	if (pool == _dicTargetEff.end() || FindEntry(pool->second, IsOn(target)) != nullptr)
		return;
	// An inactive instance is taken at once. If all are active, the one started longest ago is
	// taken over: of serials 7, 5 and 9 it is the one with 5.
	TargetEffectInfo* chosen = nullptr;
	for (const auto& entry : pool->second)
	{
		if (!entry->ParticleObj)
			continue;
		if (!entry->ParticleObj->IsActiveSelf())
		{
			chosen = entry.get();
			break;
		}
		// The search ends here without a play, as long as no inactive entry came before this one.
		if (entry->look.targetEffectType == eAniEvent_TargetEffectType::Enemy_Center)
			return; // one covers the whole side
		if (chosen == nullptr || entry->serial < chosen->serial)
			chosen = entry.get();
	}
	// The side can be checked only now, because the show type belongs to the chosen entry's look.
	if (chosen == nullptr || !IsForThatSide(chosen->look.showType, sender, target))
		return;

	const sTargetEffect& look = chosen->look;
	Object& effect = *chosen->ParticleObj;
	if (const EffectSyncWeapon* variants = effect.Find<EffectSyncWeapon>())
		variants->Init(sender.WeaponTID());
	// Position and rotation must be set before Start, which emits the particles.
	effect.SetPosition(PlacementPoint(look.targetEffectType, sender, target).value_or(Vec3(0)) + look.addedPosition);
	effect.SetRotation(RotationOf(look, sender, _random));
	// The counter rises with each play, so the lowest serial is the oldest.
	chosen->serial = ++_plays;
	Start(*chosen, target);
	if (!look.sndName.empty())
		SoundManager::Instance().PlaySnd(eSndType::SE, look.sndName);
}

void EffectManager::PlayProjectile(
	const sProjectileInfo& info, DravixUnit& sender, DravixUnit& target, std::function<void()> showHit)
{
	// For weapon 12, "Arrow_12" is tried before "Arrow".
	auto pool = _dicProjectile.find(ProjectileKey(info.projectileName, sender.WeaponTID()));
	if (pool == _dicProjectile.end()) // a projectile that units share has no weapon variants
		pool = _dicProjectile.find(info.projectileName);
	if (pool != _dicProjectile.end())
		for (const Ref<Projectile>& projectile : pool->second)
			if (projectile && !projectile->IsActiveCheck())
				return projectile->ProjectileFire(sender, target, info, std::move(showHit));
	// With no pool or no idle projectile the hit is shown immediately, so the caller's hit is not
	// lost.
	if (showHit)
		showHit();
}

bool EffectManager::IsShowProjectile() const
{
	// The result is true while no projectile is active, also with empty pools, and false as soon
	// as one is.
	for (const auto& [key, pool] : _dicProjectile)
		for (const Ref<Projectile>& projectile : pool)
			if (projectile && projectile->IsActiveCheck())
				return false;
	return true;
}

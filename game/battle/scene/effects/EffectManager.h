/// The battle's object pools of particle effects, target effects and projectiles, and their playback. Every instance is
/// made while the battle loads; playing only picks a free one, places it and activates it. A scene change empties the pools.
///
///     EffectManager::Instance().Play(target, eEffectTimingType::Attack, "Damage", sender.GetBattleEffectType());
///
/// A missing asset is one logged error at load time, and its pool then shows nothing. Timed stops are in EffectPlayback.h.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/core/Random.h"
#include "engine/scene/Singleton.h"
#include "game/characters/events/EventFile.h"
#include "game/core/SceneParts.h"

#include <functional>
#include <map>
#include <set>
#include <tuple>

class DravixUnit;
class Projectile;
struct EffectTbLRow;

struct EffectOptions
{
	bool ignoreEffect = false;
	bool ignoreSnd = false;
	bool overlab = false; // plays even while the unit shows this row already
};

class EffectManager : public MonoSingleton<EffectManager>, public LeavesScene
{
	COMPONENT(EffectManager)

public:
	// Loading

	/// The rows of the effect table that all units share.
	Task LoadEffs();
	/// A unit's own rows: its hits by battle effect type, all others by table ID.
	Task LoadEffectList(int typeID, int tableID);
	/// Each call for the same file grows its pool by one, up to a limit.
	void LoadProjectile(const std::string& path, int weaponTID);
	/// "address,placement,x|y|z,x|y|z[,show type[,sound,volume]]"; grows its pool likewise.
	void LoadTargetEffects(const std::string& text);
	Projectile* GetProjectile(const sProjectileInfo& info) const;
	void Release();

	// Effects of the table. A type ID without a row of its own plays the common row.

	/// The effect's duration; 0 if none was shown. The row's sound plays even then.
	float Play(
		DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID, EffectOptions options = {});
	/// Follows the unit until it is stopped.
	void PlayBuffTypeEffect(DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID);
	/// These two take the exact type ID only.
	void StopBuffTypeEffect(DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID);
	void ChangeLayerBuffTypeEffect(
		int layer, DravixUnit& target, eEffectTimingType timingType, std::string_view typeStr, int typeID);
	/// Hiding ends the unit's one-shot effects; its looping ones come back with the next show.
	void VisibleBuffEffect(const DravixUnit& owner, bool show);
	/// Hides the effects of the table, but neither target effects nor projectiles.
	void StopAll();

	// What animation events name

	void PlayTargetEffect(std::string_view effName, DravixUnit& sender, DravixUnit& target);
	/// `showHit` runs exactly once: at the projectile's hit, or at once if none is free.
	void PlayProjectile(const sProjectileInfo& info, DravixUnit& sender, DravixUnit& target, std::function<void()> showHit);
	/// True once no projectile is flying or showing its hit.
	bool IsShowProjectile() const;

protected:
	void OnCreated() override;
	void OnLeaveScene(eSceneType) override { Release(); }

private:
	struct PooledEffect
	{
		Ref<Object> ParticleObj;
		Ref<DravixUnit> target; // null while it is free
		TaskHandle CrStop;
	};
	struct EffectInfo : PooledEffect
	{
		std::string BoneAttach;
		bool AutoScale = false;
	};
	struct RowPool
	{
		AudioClipPtr SoundClip;
		std::string SoundPath;
		eSndType SoundType = eSndType::SE;
		float SoundDealy = 0;
		std::vector<std::unique_ptr<EffectInfo>> entries;
	};
	struct TargetEffectInfo : PooledEffect
	{
		sTargetEffect look;
		std::uint32_t serial = 0; // of its last play: the lowest has played longest
	};
	using RowKey = std::tuple<eEffectTimingType, std::string, int>;

	Task LoadRows(std::function<bool(const EffectTbLRow&)> isWanted);
	Task LoadEffect(const EffectTbLRow& row);
	Object* CreateInstance(const std::string& address);
	RowPool* FindExact(eEffectTimingType timingType, std::string_view typeStr, int typeID);
	RowPool* FindOrCommon(eEffectTimingType timingType, std::string_view typeStr, int typeID);
	static void PlaySound(const RowPool& pool);
	void Start(PooledEffect& effect, DravixUnit& target);
	static void Free(PooledEffect& effect);

	std::map<RowKey, RowPool> _dicEffectList;
	std::map<std::string, std::vector<std::unique_ptr<TargetEffectInfo>>, std::less<>> _dicTargetEff;
	std::map<std::string, std::vector<Ref<Projectile>>, std::less<>> _dicProjectile;
	std::set<const EffectTbLRow*> _loadedRows;
	std::set<std::string> _missing; // addresses that have been reported
	std::uint32_t _plays = 0;
	Random _random = Random::FromDevice(); // never the battle's: an effect must not change an outcome
};

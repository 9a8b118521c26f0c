/// Offline answers about artifacts, the forge and items.
#pragma once

#include "game/localserver/Answers.h"
#include "game/state/ArtifactData.h"
#include "schema/ItemEnums.h"

struct ForgeRow;

class ArtifactAnswers : protected Answers
{
public:
	explicit ArtifactAnswers(const Answers& shared) : Answers(shared) {}

	/// Flips the lock of each.
	int Proc_ReqArtifactSetState(std::span<const ArtifactRef> artifacts);
	int Proc_ReqArtifactEquip(int64_t unitUID, int64_t artifactUID);
	int Proc_ReqClearArtifact(int64_t unitUID, int64_t artifactUID, eGOODSTYPE goods, int64_t price);
	int Proc_ReqChangeArtifact(int64_t unitUID, int64_t artifactUID, eGOODSTYPE goods, int64_t price);
	/// Pays only for those that nobody wears.
	int Proc_ReqArtifactDispose(std::span<const ArtifactRef> artifacts);
	/// A failed attempt costs the same, and is a success as a request.
	int Proc_ReqArtifactLvUp(int64_t artifactUID, bool isGuaranteed);

	int Proc_ReqProductForge(const ForgeRow* recipe, int charmItemId, int count, bool useCharm);
	/// The item may be made in several ways, each with a level of its own.
	int Proc_ReqItemFusion(int itemId, int count, int level);
	int Proc_ReqItemUse(int itemId, int count);
};

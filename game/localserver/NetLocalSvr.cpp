/*
 * Builds the offline server over one GameInfo, by default the global mutable one, and hands each
 * family of answers the same shared context.
 */
#include "game/localserver/NetLocalSvr.h"

#include "game/state/GameInfo.h"

NetLocalSvr::NetLocalSvr() : NetLocalSvr(GameInfo::Mutable()) {}

NetLocalSvr::NetLocalSvr(GameInfo& info)
	: LocalSvrCore(info), ArenaAnswers(shared), ArtifactAnswers(shared), ClubAnswers(shared), LoginAnswers(shared),
	  MissionAnswers(shared), PortalAnswers(shared), SchoolAnswers(shared), StageAnswers(shared), StoreAnswers(shared),
	  TowerAnswers(shared), UnitAnswers(shared), UserAnswers(shared)
{
}

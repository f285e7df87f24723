#nullable disable annotations // units and tiles may be absent, in questions and in answers
using System.Runtime.CompilerServices;
using KalnCore;

namespace KalnBattle;

// Not built yet: weapons and melee, predictions, targets, healing and auras. Whoever builds one deletes its line.
public partial class BattleQuery
{
    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) => throw Missing();
    public IEntity GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) => throw Missing();
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) => throw Missing();
    public IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(
        IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, IEntity attackerTile, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, List<IEntity> attackerTiles, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity attackerTile, ActiveAbilityType activeAbilityType) => throw Missing();
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType) => throw Missing();
    public bool IsValidTarget(IEntity attacker, UnitPosition attackerPosition, IEntity target, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetValidTargets(IEntity unit, IEntity from, ActiveAbilityType abilityType) => throw Missing();
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity unit, ActiveAbilityType abilityType) => throw Missing();
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType, bool ignoreMovementFlag = false) => throw Missing();
    public IEnumerator<ValidTargets> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(IEntity unit, ActiveAbilityType abilityType) => throw Missing();
    public ZoneOfTerror GetZoneOfTerror(IEntity unit) => throw Missing();
    public ZoneOfTerror GetMachineZoneOfTerror(IEntity machine) => throw Missing();
    public ZoneOfTerror GetZoneOfTerror(EntityId playerId) => throw Missing();
    public bool HasSummonTargetInAttackRangeAndMovementRangFromTile(IEntity parent, string unitId, IEntity tile) => throw Missing();
    public bool HasSummonTargetInAttackRangeAtTile(IEntity parent, string unitId, IEntity tile) => throw Missing();
    public bool IsTargetInAttackRangeForSummon(IEntity parent, string unitId, IEntity tile, IEntity target) => throw Missing();
    public bool IsTileInRangeOfAnyAbility(IEntity unit, IEntity tile) => throw Missing();

    private static NotSupportedException Missing([CallerMemberName] string name = "") => new($"{name} is not built yet");
}

/*
 * Guides the owner in three ways: a hard filter on movement tiles, a bonus for adjacent protected
 * units, and a bonus for attacking marked targets. The filter and the movement bonus both use
 * IsProtected, which asks the ability's own trigger, so they follow the rule that the ability
 * applies.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Keeps melee units near the heroes that they protect, and prefers tiles next to them, above all next to the owner's summoner.</summary>
public sealed class SaviorProtocolsPlaybook() : TriggeredAbilityPlaybook<SaviorProtocolsAbility>(TriggeredAbilityType.SaviorProtocols)
{
    private const int MaxDistance = 2;

    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        // Ranged owners keep all their tiles; the movement bonus below still applies to them.
        if (unit.HasRangedWeapon()) return;
        var isProtected = Ability.TargetIsValidTrigger();
        var near = allMovementTiles.FindAll(
            position => Query.GetSurroundingUnits(position.Tiles, MaxDistance).Exists(other => IsProtected(isProtected, unit, other)));
        // If no tile is near a protected unit, the list is left alone, because an empty one would
        // leave no place to go.
        if (near.Count > 0) allMovementTiles = near;
    }

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var isProtected = Ability.TargetIsValidTrigger();
        int sum = 0;
        foreach (var neighbour in utilityCase.GetAdjacentUnits(Query))
        {
            if (!IsProtected(isProtected, utilityCase.Mover, neighbour)) continue;
            sum += utilityConfig.Get("SAVIORPROTOCOLS_AdjacentVuoFriend");
            // The parent's bonus comes on top of the general one, so an adjacent protected parent
            // earns both.
            if (neighbour.Equals(utilityCase.Mover.GetParentUnit(State))) sum += utilityConfig.Get("SAVIORPROTOCOLS_AdjacentVuoParent");
        }
        return sum;
    }

    /// <summary>
    /// The mark is the Lumivex effect, which has to be active on the target.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Lumivex, onlyActive: true) ? utilityConfig.Get("SAVIORPROTOCOLS_MarkedTarget") : 0;

    /// <summary>
    /// The owner is the protecting unit and the target the one protected; swapping them would ask
    /// the opposite question.
    /// </summary>
    private static bool IsProtected(AbilityTrigger isProtected, IEntity unit, IEntity other) =>
        isProtected.ShouldTrigger(new AbilityEntities(target: other, owner: unit), EventTriggerType.Custom);
}

/*
 * Weighs the ability twice: the use probability counts only units that already exist, while the
 * score also counts those that would be summoned.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the longer the battle lasts and the more units it strengthens.</summary>
public sealed class HurrokPlaybook() : Playbook<HurrokAbility>(ActiveAbilityType.Hurrok)
{
    private static readonly Fix64 _probabilityPerTurnAndUnit = (Fix64)5 / 100;

    /// <summary>
    /// With 4 started turns and 3 units this is 4 * 3 * 0.05 = 0.6. Without a unit to strengthen it
    /// is 0, however much room there is for summons.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) =>
        unit.GetBaseUnitComponent()!.StartedTurns * GetNumExistingUnitsBuffed(unit) * _probabilityPerTurnAndUnit;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int room = Ability.GetPossibleSummonTiles().Count(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        // Summons count only as far as they have room: 2 existing units, 3 summons and 1 free tile
        // give 3.
        int profit = GetNumExistingUnitsBuffed(caster) + Math.Min(Ability.GetNumSummons(), room);
        return ScoreTargets(caster, casterPosition, _ => profit, minUtility: 1);
    }

    private int GetNumExistingUnitsBuffed(IEntity caster) => Ability.GetBuffedUnitsSelector().SelectUniqueUnits(new AbilityEntities(caster: caster)).Count;
}

/*
 * Turns the friends around the caster and the average number of fallen units into a percent chance
 * of use. The targets themselves all score the same, so the chance carries the whole judgement.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more friends are in range, and after the death of several friends.</summary>
public sealed class UnbreakableDutyPlaybook() : Playbook<UnbreakableDutyAbility>(ActiveAbilityType.UnbreakableDuty)
{
    /// <summary>
    /// Three friends, an average of two fallen and an adjacent enemy give 30 + 70 = 100 percent.
    /// </summary>
    private const int PercentPerFriend = 10, PercentForFallen = 40, PercentForFallenAmidEnemies = 70;

    protected override Fix64 GetUseProbability(IEntity unit)
    {
        // The range query and the entities for the average both need a tile.
        if (unit.GetMainTile(State) is not { } tile) return Fix64.Zero;
        int range = Ability.Config.GetNumberConstant(AbilityConstantType.range);
        int percent = PercentPerFriend * Query.GetSurroundingUnits(tile, range, friendsOf: unit).Count;
        // Exactly one fallen unit adds nothing, and only one of the two bonuses is ever added.
        if (Ability.GetAmountOfDeadDominionUnits().CalculateAverage(new AbilityEntities(caster: unit, owner: unit, casterTile: tile)) > 1)
            percent += Query.GetAdjacentEnemies(unit, unit.GetCurrentOwnerEntityId()).Count > 0 ? PercentForFallenAmidEnemies : PercentForFallen;
        return percent.Pct();
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

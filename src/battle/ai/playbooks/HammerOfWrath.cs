/*
 * Adds up what a strike on each target is worth: a bonus for overwatch, the damage to the target,
 * the second damage to units beside it and the free tiles around it. It is evaluated only when a
 * normal attack would not kill an enemy.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets in overwatch, and those with many units or free tiles next to them.</summary>
public sealed class HammerOfWrathPlaybook() : Playbook<HammerOfWrathAbility>(ActiveAbilityType.HammerOfWrath)
{
    private const int OverwatchUtility = 100, UtilityPerFreeTile = 5;

    public override bool ShouldEvaluate(IEntity unit) => !EnemyWillBeKilledWithNormalAttack(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            Fix64 score = context.Target.HasTrait(UnitTrait.Overwatch) ? OverwatchUtility : 0;
            score += CalculateUtilityFromDamageEvent(
                context, Ability.GetMinDamage(abilityState), Ability.GetDamageProfileOrDefault(DamageProfileType.Power), Ability.GetHits());
            foreach (var unit in Ability.GetAdjacentTargets().SelectUniqueUnits(context))
                score += CalculateUtilityFromDamageEvent(
                    caster, unit, context.CasterPosition, Ability.GetMinDamage2(abilityState), Ability.GetDamageProfile2OrDefault(DamageProfileType.Physical),
                    Ability.GetHits2());
            // The query leaves only empty or steppable tiles, and CanAddUnit then drops those that
            // cannot take a unit. Three that remain add 15, so overwatch weighs as much as twenty
            // of them.
            foreach (var tile in Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true))
                if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) score += UtilityPerFreeTile;
            return score;
        }
    }
}

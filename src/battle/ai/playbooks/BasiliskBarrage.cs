/*
 * Splits the shells into three groups by how their tiles are chosen, and turns each group into
 * predictions through the local function Shells.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage of all shells. Some of them hit random tiles around the target tile.</summary>
public sealed class BasiliskBarragePlaybook()
    : ComparablePlaybook<BasiliskBarrageAbility>(ActiveAbilityType.BasiliskBarrage, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var context = new AbilityEntities(caster: caster, target: target);
        return
        [
            .. Shells(Ability.GetNumShellsMiss(), Ability.GetPossibleTargetTilesMiss()),
            .. Shells(Ability.GetNumShellsMaybe(), Ability.GetPossibleTargetTilesMaybe()),
            .. Shells(Ability.GetNumShellsGuaranteed(), DSL.Entity(target)),
        ];

        // Spreads the average number of shells evenly over the selected tiles: 3 shells on 6 tiles
        // give a factor of 0.5 for each. Two guaranteed shells on the one target give 2, so the
        // factor can exceed 1. Math.Max prevents a division by zero when no tile is selected.
        List<ProbableDamageEvent> Shells(IAmountFormula number, ITargetsSelector selector)
        {
            int shells = number.CalculateAverage(context);
            // A group without shells adds no predictions, and its tiles are not selected at all.
            if (shells <= 0) return [];
            var tiles = selector.Select(context with { TargetTiles = target.GetTiles(State) });
            return GenerateMultiHitAttackPredictionsOnEach(
                caster, casterPosition, tiles, Ability.GetDamagePerShell(abilityState), Ability.GetHitsPerShell(), Ability.GetDamageProfile(),
                (Fix64)shells / Math.Max(tiles.Count, 1));
        }
    }
}

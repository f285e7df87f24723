/*
 * Builds one prediction list from the centre tile, which is hit for certain, and two circles,
 * whose tiles share an average number of hits.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target tile and to random tiles in two circles around it.</summary>
public sealed class BombardmentPlaybook() : ComparablePlaybook<BombardmentAbility>(ActiveAbilityType.Bombardment, UseWhen.Worthwhile)
{
    /// <summary>
    /// These divisors have to match the number of tiles in each circle. An average of 3 inner hits
    /// gives 3 / 6 = 0.5 for each tile; the cast to Fix64 keeps that from becoming 0.
    /// </summary>
    private const int InnerCircleTiles = 6, OuterCircleTiles = 12;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        return
        [
            .. On(Ability.TargetTile, Fix64.One),
            .. On(Ability.AllInnerCircleTiles, (Fix64)Ability.InnerCircleTargetAmount.CalculateAverage() / InnerCircleTiles),
            .. On(Ability.AllOuterCircleTiles, (Fix64)Ability.OuterCircleTargetAmount.CalculateAverage() / OuterCircleTiles),
        ];

        List<ProbableDamageEvent> On(TargetsSelector tiles, Fix64 probability) =>
            GenerateAttackPredictions(caster, casterPosition, target, tiles, Ability.DamageAmount(abilityState), probability);
    }
}

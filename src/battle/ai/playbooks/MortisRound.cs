/*
 * Combines the predicted damage with the change in tile utility that pushing the target would
 * cause, and applies only when a normal attack would not kill.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to push targets onto worse tiles.</summary>
public sealed class MortisRoundPlaybook() : ComparablePlaybook<MortisRoundAbility>(ActiveAbilityType.MortisRound, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Entity(target), Ability.GetDamage(abilityState));

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        GetDisplaceUtility(casterPosition.MainTile, target);

    /// <summary>
    /// Rounding down drops small gains and deepens losses: 0.7 becomes 0 and -0.5 becomes -1.
    /// </summary>
    private Fix64 GetDisplaceUtility(IEntity? casterTile, IEntity target) =>
        Fix64.Floor(GetTargetUtilityDiffOnDisplace(casterTile, GetPushableTiles, target).TileUtilityDiff);
}

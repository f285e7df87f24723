namespace KalnBattle;

/// <summary>From a distance, also hits enemies next to the target, and pins them.</summary>
public sealed class Shotsquall_NormalAttackAbility() : SweepingAttack(TriggeredAbilityType.Shotsquall)
{
    protected override bool Sweeps(WeaponProfile weapon) => weapon.IsRanged;
    protected override AbilityTrigger StrikesTargetAgain => DSL.IsRangedPosition();
    protected override TargetsSelector GetAdditionalTargets(WeaponProfile weapon) => ShotsquallAbility.GetAdditionalTargets(DSL, DSL.Direct(weapon.Range ?? 0));

    protected override AbilityBehaviour AfterStrikes(TargetsSelector additionalTargets) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, additionalTargets);
}

/*
 * Prepares an attack by the owner and covers the tiles where it is pending: those around the owner
 * up to the constant range, without the centre.
 */
namespace KalnBattle;

public sealed class TheWrathOfUlveshUnleashed_PendingAttackEffect()
    : PendingAttack(ActiveAbilityType.TheWrathOfUlveshUnleashed, TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack, PendingAttacker.Owner);

/// <inheritdoc cref="OverwhelmingWrath_PendingTargetEffect"/>
public sealed class TheWrathOfUlveshUnleashed_PendingTargetEffect() : BaseEffect(ActiveAbilityType.TheWrathOfUlveshUnleashed)
{
    protected override TargetsSelector Targets =>
        DSL.EntitiesWithoutEffects(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, Constant(Const.range)), [EffectType.FirstAidHeal]);
}

namespace KalnBattle;

/// <summary>A stunned unit moves less, deals less damage and can't use its abilities.</summary>
public sealed class StunnedEffect() : BaseEffect(TriggeredAbilityType.None, UnitEffectType.Negative)
{
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(
            DSL.If(
                DSL.StatAmount(DSL.Target, StatType.Movement, StatPart.Initial),
                DSL.AddStatOverrideEffect(DSL.Target, EffectType.Stunned_MovementOverride, StatType.Movement, BattleNumber(EffectConfigType.StunnedMovement))),
            owner, target, effect);
        ExecuteBehaviour(
            DSL.AddEffect(EffectType.Stunned_DamageModifier, DSL.Direct(GetAbilityStateReference(effect)), null, DSL.Target), owner, target, effect);
        AddSubEffectWithSameTurns(effect, target, EffectType.Stunned_CantUseAbility);
    }

    // This also removes what another stun has added to the unit.
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_MovementOverride), owner, target, effect);
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_DamageModifier), owner, target, effect);
    }
}

/// <summary>Lowers the damage that the owner deals, although the bonus is added on the defender's side.</summary>
public sealed class Stunned_DamageModifierEffect() : BonusEffect(TriggeredAbilityType.None)
{
    protected override EffectBonus? DefenceDamage =>
        PercentLess(BattleNumber(EffectConfigType.StunnedDmgReductionPct), DSL.OwnerIsActor) with { AbilityOrEffect = null };
}

namespace KalnBattle;

/// <summary>The unit hardly moves, hits weaker and cannot use its abilities.</summary>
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

    // This frees the unit from what another stun has added, too.
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_MovementOverride), owner, target, effect);
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Target, EffectType.Stunned_DamageModifier), owner, target, effect);
    }
}

/// <summary>Weakens the attacks of its owner, though it counts on the other side.</summary>
public sealed class Stunned_DamageModifierEffect() : BonusEffect(TriggeredAbilityType.None)
{
    protected override EffectBonus? DefenceDamage =>
        PercentLess(BattleNumber(EffectConfigType.StunnedDmgReductionPct), DSL.OwnerIsActor) with { AbilityOrEffect = null };
}

/*
 * Pairs an Incapacitated sub-effect with an unfriendly shield on the target. When the shield is
 * gone, the reaction removes the effect; when the effect is reverted first, RevertInternal
 * destroys the shield.
 */
namespace KalnBattle;

/// <summary>A cage that keeps its unit from acting. It is a shield that attacks can break.</summary>
public sealed class GlimBrassCageEffect() : BaseEffect(ActiveAbilityType.GlimbrassCage, UnitEffectType.Negative)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        AddSubEffectWithSameTurns(effect, target, EffectType.Incapacitated);
        // The shield is registered under effect.Id, the same key that RevertInternal uses to
        // destroy it. combineAmount: false keeps its hp from being merged with another shield.
        OperationProcessor.CreateShield(
            target, Config.GetVariableForLevel(Var.hp, GetAbilityState(effect)), friendly: false, EffectType.Incapacitated, effect.Id, source: null,
            combineAmount: false);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, effect.Id);

    protected override AbilityTrigger ReactsWhen => ShelledUpEffect.OwnersShieldIsGone(DSL);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

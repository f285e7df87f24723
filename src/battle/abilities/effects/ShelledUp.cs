
/*
 * Turns an armed unit into a shielded one: applying the effect switches off ReadyToShellUp and
 * creates a shield under the effect's id, and reverting it destroys the shield with that id.
 */
namespace KalnBattle;

/// <summary>Gives its target a shield. Shield and effect end together.</summary>
public sealed class ShelledUpEffect() : BaseEffect(TriggeredAbilityType.ShellUp)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        ExecuteBehaviour(DSL.DeactivateEffect(DSL.Entity(target), EffectType.ReadyToShellUp), owner, target, effect);
        OperationProcessor.CreateShield(
            target, Config.GetVariableForLevel(Var.shieldHp, GetAbilityState(effect)), friendly: true, keep: null, effect.Id, source: null,
            combineAmount: false);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, effect.Id);

    protected override AbilityTrigger ReactsWhen => OwnersShieldIsGone(DSL);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);

    /// <summary>
    /// A shield that drops from 30 to 10 raises the event but does not match. At 0 the reaction
    /// removes the effect.
    /// </summary>
    internal static AbilityTrigger OwnersShieldIsGone(DSLFactory dsl) =>
        dsl.On(EventTriggerType.ShieldChanged) & dsl.OwnerIsActor & dsl.AmountIsEqual(dsl.StatAmount(dsl.Owner, StatType.Shield), dsl.Zero);
}

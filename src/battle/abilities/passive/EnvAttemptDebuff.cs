namespace KalnBattle;

/// <summary>Marks the initial enemy units when the player has lost this battle before.</summary>
public sealed class EnvAttemptDebuffAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.InitialMatchUnitAdded) & DSL.IsInTeam(DSL.Caster, TeamId.Team2_DefaultEnemy) &
        DSL.AmountIsGreaterThanZero(Constant(Const.amount));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.AttemptsDebuff, DSL.AbilityStateFromLevel(DSL.One), null, DSL.Caster);
}

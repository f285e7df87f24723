namespace KalnBattle;

/// <summary>The caster and the target change places, unless somebody else has taken that of a dead target.</summary>
public sealed class SorcerousFacade_SwitchAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsAlive(DSL.Caster),
        DSL.KillDeadUnits(DSL.Killer(DSL.Target), DSL.Target)
        & DSL.If(DSL.IsAlive(DSL.Target) | DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.Target)), DSL.SwitchPosition(DSL.Caster, DSL.Target)));
}

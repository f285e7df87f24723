namespace KalnBattle;

/// <summary>Swaps the caster and the target. If the target is dead, the caster takes its tile, unless another unit stands there.</summary>
public sealed class SorcerousFacade_SwitchAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsAlive(DSL.Caster),
        DSL.KillDeadUnits(DSL.Killer(DSL.Target), DSL.Target)
        & DSL.If(DSL.IsAlive(DSL.Target) | DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.Target)), DSL.SwitchPosition(DSL.Caster, DSL.Target)));
}

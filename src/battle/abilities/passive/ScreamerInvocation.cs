namespace KalnBattle;

public sealed class ScreamerInvocation_DamageReductionAbility() : OwnerEffect(EffectType.ScreamerInvocation_DamageReduction)
{
    /// <summary>Another part of the ability runs once in a battle. Only that one may count as triggered.</summary>
    public override bool CountsForHasBeenTriggered => false;
}

/// <summary>Spawns daemons once in a battle, at the end of a turn in which the owner's side has none.</summary>
public sealed class ScreamerInvocation_SummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn()
        & DSL.AmountIsZero(DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitTrait.Daemon))
        & !DSL.HasTriggeredAbilityBeenTriggered(DSL.Owner, AbilityType);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Caster, DSL.Cache(DSL.PickRandomly(DSL.CanAddUnit(DSL.AllTiles()), Constant(Const.nrOfSummons)), matchAbilityEntities: false),
        Config.GetStringConstant(Const.unitId),
        SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, abilitiesLevel: DSL.Direct(Math.Max(1, abilityState.Level.GetValue())),
            variableMultiplierPercentage: DSL.Direct(abilityState.VariableMultiplierPercentage)));
}

/// <summary>Damages the owner when a friendly daemon dies.</summary>
public sealed class ScreamerInvocation_TakeDamageAbility : BaseTriggeredAbility
{
    public override bool CountsForHasBeenTriggered => false;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasTrait(DSL.Target, UnitTrait.Daemon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), TriggeredAbilityType.IllusionsOfZavrith);
}

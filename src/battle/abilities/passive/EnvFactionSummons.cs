namespace KalnBattle;

/// <summary>The player to whom the ability belongs starts with more units.</summary>
public sealed class EnvFactionSummonsAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.MatchStart) & DSL.AmountIsGreaterThanZero(Constant(Const.nrOfSummons));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var player = DSL.OriginalOwner(DSL.Owner);
        var units = DSL.Cache(DSL.UnitsFromPlayer(DSL.AllAliveUnits(), player), matchAbilityEntities: false);
        return DSL.Spawn(
            player, DSL.FreeTilesNearUnits(units, Constant(Const.nrOfSummons)), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, abilityState, abilitiesLevel: DSL.Direct(Math.Max(1, abilityState.Level.GetValue()))));
    }
}

/*
 * At MatchStart, if the configured count is above zero, places that many units on free tiles near
 * the living units of the player who originally owned the ability's owner. Their stats follow the
 * ability's state, and their abilities have at least level 1.
 */
namespace KalnBattle;

/// <summary>Spawns additional units for the ability's player at the start of the match.</summary>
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

/*
 * During MatchSetup, with early priority, fills randomly picked spawn points of the enemy with
 * units whose stats follow the enemy's summon state. Spawn points occupied by anything but a
 * steppable unit are passed over.
 */
namespace KalnBattle;

/// <summary>Spawns a garrison on the enemy's spawn points.</summary>
public sealed class EnvGarrisonAbility : BattlefieldModifier
{
    public override AbilityPriority Priority => AbilityPriority.Early;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchSetup);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        EnemyPlayer,
        DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.SpawnPointTilesOfPlayer(EnemyPlayer)), Variable(Var.nrOfSummons, abilityState)),
        Config.GetStringConstant(Const.unitId), SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)));
}

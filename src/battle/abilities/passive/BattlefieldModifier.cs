namespace KalnBattle;

/// <summary>Something that a mission brings along. Its owner stands for the battlefield, not for a unit.</summary>
public abstract class BattlefieldModifier : BaseTriggeredAbility
{
    protected TargetsSelector FirstPlayer => DSL.Player(TeamId.Team1_Default);
    protected TargetsSelector EnemyPlayer => DSL.Player(TeamId.Team2_DefaultEnemy);
    protected TargetsSelector UnitsOf(TeamId team) => DSL.UnitsFromTeam(DSL.AllAliveUnits(), team);

    /// <summary>The configured variable at the level of the ability, as a number.</summary>
    protected int Number(AbilityVariableType variable, AbilityState abilityState) => Config.GetVariableForLevel(variable, abilityState);

    /// <summary>Nothing that the step does to the units makes them react. Give a selection that remembers them.</summary>
    protected AbilityBehaviour WithoutReactions(TargetsSelector units, AbilityBehaviour step) =>
        DSL.AddEffect(EffectType.DisableTriggers, AbilityStateReference, DSL.Owner, units) & step & DSL.RemoveEffect(units, EffectType.DisableTriggers);

    /// <summary>What units are like that come to help a player: as strong as those that the player has on average.</summary>
    protected AbilityState GetSummonState(TargetsSelector player)
    {
        var reference = DSL.AbilityStateFromLevel(DSL.PlayerAverageUnitLevel(player)).Select(default);
        return (reference is { } state ? Query.GetAbilityState(state) : null) ?? new(1);
    }
}

namespace KalnBattle;

/// <summary>Base of modifiers that belong to a mission. Their owner is an entity of the environment, not a unit.</summary>
public abstract class BattlefieldModifier : BaseTriggeredAbility
{
    protected TargetsSelector FirstPlayer => DSL.Player(TeamId.Team1_Default);
    protected TargetsSelector EnemyPlayer => DSL.Player(TeamId.Team2_DefaultEnemy);
    protected TargetsSelector UnitsOf(TeamId team) => DSL.UnitsFromTeam(DSL.AllAliveUnits(), team);

    /// <summary>The configured variable at the level of the ability, as a number.</summary>
    protected int Number(AbilityVariableType variable, AbilityState abilityState) => Config.GetVariableForLevel(variable, abilityState);

    /// <summary>Runs the behaviour while the units do not react to events. The selector must be cached, because it is evaluated twice.</summary>
    protected AbilityBehaviour WithoutReactions(TargetsSelector units, AbilityBehaviour step) =>
        DSL.AddEffect(EffectType.DisableTriggers, AbilityStateReference, DSL.Owner, units) & step & DSL.RemoveEffect(units, EffectType.DisableTriggers);

    /// <summary>The ability state for units that help a player. Its level is the average level of that player's units.</summary>
    protected AbilityState GetSummonState(TargetsSelector player)
    {
        var reference = DSL.AbilityStateFromLevel(DSL.PlayerAverageUnitLevel(player)).Select(default);
        return (reference is { } state ? Query.GetAbilityState(state) : null) ?? new(1);
    }
}

namespace KalnBattle;

/// <summary>Marks the tile of a random unit of the first team at the end of its first, third and fifth turn.</summary>
public sealed class EnvValkyrieStrikeAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsTurnOf(FirstPlayer) & IsTurn(DSL, 1, 3, 5);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.EnvValkyrieStrike, AbilityStateReference, DSL.CurrentPlayer(),
        DSL.PickRandomly(DSL.MainTileOfUnits(UnitsOf(TeamId.Team1_Default)), 1));

    /// <summary>Whether the current player has started this number of turns.</summary>
    internal static AbilityTrigger IsTurn(DSLFactory dsl, params int[] turns)
    {
        var trigger = dsl.No;
        foreach (var turn in turns) trigger |= dsl.AmountIsEqual(dsl.CurrentPlayerTurnsStarted(), dsl.Direct(turn));
        return trigger;
    }
}

/// <summary>Strikes the marked tile and its neighbours in the enemy's next turn.</summary>
public sealed class EnvValkyrieStrike_AttackAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) & DSL.IsTurnOf(EnemyPlayer) & EnvValkyrieStrikeAbility.IsTurn(DSL, 2, 4, 6);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var marked = DSL.Cache(DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.EnvValkyrieStrike]), matchAbilityEntities: false);
        return DSL.AttackWithAbilityDamage(
                DSL.Owner, marked + DSL.AdjacentTiles(marked), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Blast),
                Number(Var.nrOfHits, abilityState), AbilityType)
            & DSL.RemoveEffect(marked, EffectType.EnvValkyrieStrike);
    }
}

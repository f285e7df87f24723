/*
 * Mission modifiers that spawn units, strengthen heroes or bring the fallen back. A spawning class
 * waits for its event, then picks a player, tiles, a unit id from the configuration, and options
 * that set level and stats. The level comes from the average of a side's units, from the ability
 * itself or from the unit that died. The two EnvThinVeil classes share one test for the heroes
 * that they concern. EnvAmbushResurrectAbility spawns nothing new, and evaluates its conditions in
 * the trigger and again before each return.
 */
namespace KalnBattle;

// Units that a mission brings, and those that it brings back.

/// <summary>Each side gets help of one kind, if a computer plays for it.</summary>
public sealed class EnvAllyAndEnemyNpcsAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchStart);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        SpawnFor(TeamId.Team1_Default, Const.nrOfUnits) + SpawnFor(TeamId.Team2_DefaultEnemy, Const.nrOfUnits_2);

    private AbilityBehaviour SpawnFor(TeamId team, AbilityConstantType count)
    {
        // A side gets one helped player at most: of its computer players, the one that the sorting
        // by turn order puts first. DSL.ActiveTarget is the player being tested or sorted.
        var player = DSL.First(
            DSL.SortByFormula(DSL.Filter(DSL.PlayersByTeam(team), DSL.IsAIPlayer(DSL.ActiveTarget)), DSL.PlayerTurnOrder(DSL.ActiveTarget)), 1);
        // Rolled at once, so that the unit id and the stats below use the same number. With three
        // ids, a roll from 0 to 2 becomes 1 to 3.
        var ordinal = 1 + DSL.RandomAmount(0, Config.GetNumberConstant(Const.nrOfUnitIds) - 1).Calculate();
        var level = Math.Max(1, DSL.PlayerAverageUnitLevel(DSL.PlayersByTeam(team)).Calculate());
        var options = SpawnUnitOptions.WithStatsFromConfigSpawn(
            Config, new(level), ordinal, abilitiesLevel: DSL.Direct(level), overrideType: UnitOverrideType.NPC);
        return DSL.If(
            player,
            DSL.Spawn(
                player, DSL.FreeTilesNearUnits(UnitsOf(team), Constant(count)), Config.GetDynamicStringConstant(Const.unitId, ordinal), options));
    }
}

/// <summary>The enemy has a garrison on its starting places.</summary>
public sealed class EnvGarrisonAbility : BattlefieldModifier
{
    public override AbilityPriority Priority => AbilityPriority.Early;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchSetup);

    /// <summary>
    /// Tiles with just a steppable unit count as free. GetSummonState falls back to level 1 when it
    /// finds no state for the average level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        EnemyPlayer,
        DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.SpawnPointTilesOfPlayer(EnemyPlayer)), Variable(Var.nrOfSummons, abilityState)),
        Config.GetStringConstant(Const.unitId), SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)));
}

/// <summary>In its third turn the enemy gets reinforcements, which attack at once. They arrive near the first team, but not next to it.</summary>
public sealed class EnvHeraldsOfDoomAbility : BattlefieldModifier
{
    /// <summary>
    /// The count of started turns includes the one that is starting, so 3 means the third turn
    /// itself.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsTurnOf(EnemyPlayer) & DSL.AmountIsEqual(DSL.CurrentPlayerTurnsStarted(), DSL.Direct(3));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = UnitsOf(TeamId.Team1_Default);
        var forbidden = DSL.Tiles(units) + DSL.AdjacentTiles(units);
        var candidates = DSL.Randomize(DSL.TilesWithoutPowerUps(DSL.CanAddUnit(DSL.AllTiles())) - forbidden);
        // Distance is sorted last and so weighs most: the tiles closest to the forbidden ones come
        // first. Utility and the shuffle before it can matter only among tiles at the same
        // distance.
        var sorted = DSL.SortByFormula(
            DSL.SortTilesByUtility(candidates, DSL.None(), UtilityType.Tile), DSL.MinDistance(DSL.ActiveTarget, forbidden), ascending: true);
        return DSL.Spawn(
            EnemyPlayer, DSL.First(sorted, Variable(Var.nrOfSummons, abilityState)), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)) with
            {
                Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            });
    }
}

/// <summary>Creatures drop in for the enemy at the start, and after each wave.</summary>
public sealed class EnvDovozSmashAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & DSL.AmountIsZero(DSL.TotalTurnsFinished())) |
        DSL.On(EventTriggerType.CompletedSpawningWave);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var count = Constant(triggerType == EventTriggerType.CompletedSpawningWave ? Const.nrOfSummons_2 : Const.nrOfSummons);
        var free = DSL.CanAddUnit(DSL.AllTiles());
        // Tiles that hold something but can still take a unit are used only if there is no empty
        // one. The units' turn is ended on arrival, so they do not act at once.
        return DSL.Spawn(
            EnemyPlayer, DSL.First(DSL.Randomize(DSL.EmptyTiles(free).Otherwise(free)), count), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, GetSummonState(EnemyPlayer)) with { EndUnitsTurn = true });
    }
}

/// <summary>The player to whom the ability belongs starts with more units.</summary>
public sealed class EnvFactionSummonsAbility : BattlefieldModifier
{
    /// <summary>
    /// A count of zero switches the ability off.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.MatchStart) & DSL.AmountIsGreaterThanZero(Constant(Const.nrOfSummons));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The original owner is asked, so the units go to the first player even if the owner has
        // changed sides.
        var player = DSL.OriginalOwner(DSL.Owner);
        var units = DSL.Cache(DSL.UnitsFromPlayer(DSL.AllAliveUnits(), player), matchAbilityEntities: false);
        return DSL.Spawn(
            player, DSL.FreeTilesNearUnits(units, Constant(Const.nrOfSummons)), Config.GetStringConstant(Const.unitId),
            SpawnUnitOptions.WithStatsFromConfig(Config, abilityState, abilitiesLevel: DSL.Direct(Math.Max(1, abilityState.Level.GetValue()))));
    }
}

/// <summary>Heroes with the gift are stronger here.</summary>
public sealed class EnvThinVeil_BuffAbility : BattlefieldModifier
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAdded, EventTriggerType.InitialMatchUnitAdded) & IsGiftedHero(DSL);

    /// <summary>
    /// Reads the target, so it fits only events whose target is the hero. Both traits are needed.
    /// </summary>
    internal static AbilityTrigger IsGiftedHero(DSLFactory dsl) =>
        dsl.HasTrait(dsl.Target, UnitTrait.Thessik) & dsl.HasTrait(dsl.Target, UnitTrait.Hero);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.ThinVeil_ExtraDamage, DSL.AbilityStateFromLevel(DSL.One), DSL.Owner, DSL.Target);
}

/// <summary>When one of them dies, something comes through that is nobody's friend.</summary>
public sealed class EnvThinVeil_SummonAbility : BattlefieldModifier
{
    public override bool AllowForDeadOwner => true;
    public override AbilityPriority Priority => AbilityPriority.Late;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath, ownerNeedsToBeAlive: false) & EnvThinVeil_BuffAbility.IsGiftedHero(DSL);

    /// <summary>
    /// Overrides the variant with the entities, because the level is read from the unit that died.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var state = new AbilityState(Math.Max(1, entities.Target.GetComponent<UnitComponent>().Level));
        // One of the three creatures is drawn, and each id is paired with its own set of stats, so
        // the pairs must stay together. It appears on the dead unit's main tile or, if that is
        // taken, on a free one next to it.
        return DSL.SpawnRandom(
            DSL.Player(TeamId.Team3), DSL.First(DSL.FreeTilesOrAdjacentFreeTiles(DSL.MainTileOfUnits(DSL.Target)), 1),
            [
                (Creature(Const.unitId), SpawnUnitOptions.WithStatsFromConfig(Config, state)),
                (Creature(Const.unitId_2), SpawnUnitOptions.WithStatsFromConfig2(Config, state)),
                (Creature(Const.unitId_3), SpawnUnitOptions.WithStatsFromConfig3(Config, state)),
            ]);

        IStringFormula Creature(AbilityConstantType unitId) => DSL.Get(Config.GetStringConstant(unitId));
    }
}

/// <summary>Units that fell in ambush a turn ago come back in the places of decoys, heroes first.</summary>
public sealed class EnvAmbushResurrectAbility : BattlefieldModifier
{
    /// <summary>
    /// A unit that has changed sides still counts for its first player.
    /// </summary>
    private AbilityTrigger BelongedToCurrentPlayer => DSL.AreEqual(DSL.OriginalOwner(DSL.ActiveTarget), DSL.CurrentPlayer());

    /// <summary>
    /// The returning unit takes the decoy's main tile, so that tile must accept a unit while the
    /// decoy is on it.
    /// </summary>
    private TargetsSelector ValidDecoys => DSL.Filter(
        DSL.AllAliveUnits(),
        BelongedToCurrentPlayer & DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Decoy) &
            !DSL.HasEffect(DSL.ActiveTarget, EffectType.DecoysAndMisdirection_JustSummonedEffect) &
            DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.ActiveTarget)));

    /// <summary>
    /// A unit has one chance: defeated in the player's turn 3, it can return at the start of turn
    /// 4, but in turn 5 the difference is 2 and it is left out. The flag stops a second return.
    /// </summary>
    private TargetsSelector EligibleUnits => DSL.Filter(
        DSL.AllDeadUnits(),
        BelongedToCurrentPlayer & DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Ambush) & DSL.IsDefeated(DSL.ActiveTarget) &
            DSL.DoesNotHaveFlag(DSL.ActiveTarget, UnitFlag.Resurrected) &
            DSL.AmountIsEqual(DSL.Subtract(DSL.CurrentPlayerTurnsStarted(), DSL.TurnDefeated(DSL.ActiveTarget)), DSL.One));

    private AbilityTrigger CanAnyReturn => DSL.AmountIsGreaterThanZero(ValidDecoys) & DSL.AmountIsGreaterThanZero(EligibleUnits);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & CanAnyReturn;

    /// <summary>
    /// The check is repeated for each unit, because an earlier return can take the last decoy's
    /// place: with two fallen units and one decoy, the second may find none. Maximum health is read
    /// with selection type Any, since the unit is still dead at that point.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.SortByFormula(EligibleUnits, DSL.TriggerBoolNumber(DSL.IsHero(DSL.ActiveTarget))),
        unit => DSL.If(
            CanAnyReturn,
            DSL.Group(
                DSL.Resurrect(
                    unit, DSL.MainTileOfUnits(DSL.PickRandomly(ValidDecoys, 1)),
                    DSL.StatAmount(unit, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any), HealType.Any, TriggeredAbilityType.Ambush,
                    new() { SkipEndTurn = true }),
                unit, GroupType.Ability_CustomGroup)));
}

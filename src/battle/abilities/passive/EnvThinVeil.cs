/*
 * Two abilities deal with thessik heroes, and share one test for them. The first gives such a hero
 * an effect when it is added to the battle. The second waits for its death and spawns one of three
 * random creatures for Team3, on or next to the tile where it died.
 */
namespace KalnBattle;

/// <summary>Gives thessik heroes extra damage.</summary>
public sealed class EnvThinVeil_BuffAbility : BattlefieldModifier
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAdded, EventTriggerType.InitialMatchUnitAdded) & IsGiftedHero(DSL);

    /// <summary>
    /// Both traits must be present on the event's target. A change here affects the buff and the
    /// summoning alike.
    /// </summary>
    internal static AbilityTrigger IsGiftedHero(DSLFactory dsl) =>
        dsl.HasTrait(dsl.Target, UnitTrait.Thessik) & dsl.HasTrait(dsl.Target, UnitTrait.Hero);

    /// <summary>
    /// The effect has level 1, whatever the level of the ability.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.ThinVeil_ExtraDamage, DSL.AbilityStateFromLevel(DSL.One), DSL.Owner, DSL.Target);
}

/// <summary>When a thessik hero dies, a creature appears that is an enemy of both sides.</summary>
public sealed class EnvThinVeil_SummonAbility : BattlefieldModifier
{
    public override bool AllowForDeadOwner => true;
    public override AbilityPriority Priority => AbilityPriority.Late;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath, ownerNeedsToBeAlive: false) & EnvThinVeil_BuffAbility.IsGiftedHero(DSL);

    /// <summary>
    /// This overload receives the entities, which are needed to read the dead hero's level. The
    /// creature takes that level, raised to 1 if it is lower.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var state = new AbilityState(Math.Max(1, entities.Target.GetComponent<UnitComponent>().Level));
        // Each creature id is paired with its own set of configured stats, so the two must stay in
        // step when an entry is added or moved.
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

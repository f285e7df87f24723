/*
 * Two abilities cooperate through the parent and child link between ward and guard.
 * SwornProtectorAbility belongs to the ward: before an attack it spawns the guard on an adjacent
 * tile and triggers SwornProtector_ProtectAbility on it. That second ability belongs to the guard,
 * finds the ward as its parent and swaps their places; it also has a trigger of its own for later
 * attacks. Both use the same two static checks, so a change to either check affects spawning and
 * swapping alike.
 */
namespace KalnBattle;

// A guard that takes the place of its ward when the ward is attacked.

/// <summary>Spawns the guard at the first attack on the owner.</summary>
public sealed class SwornProtectorAbility : BaseTriggeredAbility
{
    /// <summary>Whether the target of the event is the ward or its tile.</summary>
    public static AbilityTrigger GetIsValidTargetForSwornProtectorTrigger(DSLFactory dsl, ITargetsSelector protectee) =>
        dsl.AreEqual(dsl.Target, protectee) | dsl.AreEqual(dsl.Target, dsl.MainTileOfUnits(protectee));

    /// <summary>
    /// Either attack type is enough; abilities with neither bring no guard.
    /// </summary>
    public static AbilityTrigger GetIsValidAttackForSwornProtectorTrigger(DSLFactory dsl) =>
        dsl.AbilityHasAttackType(dsl.CurrentAbility, AbilityAttackType.DirectTargetAttack)
        | dsl.AbilityHasAttackType(dsl.CurrentAbility, AbilityAttackType.SummonAndAttackTarget);

    /// <summary>
    /// An earlier triggering, an existing child with the configured unit id or a lack of free
    /// adjacent tiles each prevents the spawn.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & GetIsValidTargetForSwornProtectorTrigger(DSL, DSL.Owner)
        & GetIsValidAttackForSwornProtectorTrigger(DSL) & !DSL.HasTriggeredAbilityBeenTriggered(DSL.Owner, AbilityType)
        & DSL.AmountIsZero(DSL.UnitsWithId(DSL.Children(DSL.Owner), Config.GetStringConstant(Const.unitId))) & DSL.HasAdjacentFreeTiles(DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var utility = new UtilityDefinition([new([new(UtilityType.Tile), new(UtilityType.SwornProtector_AvoidAdjacentEnemies)])]);
        // The tile must be cached: once the guard stands on it, CanAddUnit would no longer select
        // it, and the search for the new unit below would look elsewhere.
        var tile = DSL.Cache(
            DSL.First(DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Tiles(DSL.Owner))), utility, DSL.Owner), 1),
            matchAbilityEntities: false);
        var mark = DSL.AddEffect(EffectType.SwornProtector_JustSummonedEffect, AbilityStateReference, DSL.Target);
        // The spawn has to come first, since the next step finds the guard by its tile. If the
        // ward can't switch position, the guard still appears but this chain triggers no swap.
        return DSL.Spawn(
                DSL.Owner, tile, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with { BehaviourBeforeTriggers = mark })
            & DSL.If(
                DSL.CanSwitchPosition(DSL.Owner),
                DSL.TriggerAbility(
                    DSL.Units(tile, unique: true, UnitSelectionType.OnlyAlive), TriggeredAbilityType.SwornProtector_Protect, caster: DSL.Caster,
                    selectionType: UnitSelectionType.OnlyAlive))
            & DSL.RemoveEffect(DSL.Owner, EffectType.SwornProtector_JustSummonedEffect);
    }
}

/// <summary>Swaps guard and ward before an attack on the ward.</summary>
public sealed class SwornProtector_ProtectAbility : BaseTriggeredAbility
{
    private TargetsSelector Ward => DSL.Parent(DSL.Owner);

    /// <summary>
    /// The guard's own abilities don't set this off. Guard and ward must be adjacent and both able
    /// to switch, or the attack goes on without a swap.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & SwornProtectorAbility.GetIsValidTargetForSwornProtectorTrigger(DSL, Ward)
        & SwornProtectorAbility.GetIsValidAttackForSwornProtectorTrigger(DSL) & !DSL.OwnerIsActor & DSL.IsAdjacent(DSL.Owner, Ward)
        & DSL.CanSwitchPosition(Ward) & DSL.CanSwitchPosition(DSL.Owner);

    /// <summary>
    /// The previous position is reset after the switch, when the guard already has its new place.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Caster_Id, DSL.Caster) & DSL.SwitchPosition(DSL.Owner, Ward) & DSL.ResetPreviousPosition(DSL.Owner)
        & DSL.RemoveEffect(DSL.Owner, EffectType.SwornProtector_JustSummonedEffect);
}

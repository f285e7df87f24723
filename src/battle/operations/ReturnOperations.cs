/*
 * Brings units back in two ways. ResurrectUnitOperation handles a unit that is already dead: it
 * checks the request, moves the unit from the dead to the alive pool, places it, heals it and
 * publishes its full state. ReviveUnitOperation handles a unit whose death is being averted: it
 * uses up the PendingRevive stored on UnitComponent, and neither clears the Dead flag nor changes
 * pools. Both wrap their events in groups, and each started group must be finished in the same
 * run.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Puts a dead unit back onto the board.</summary>
public sealed class ResurrectUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="unitFeetTiles">The tiles for the unit, one for each foot.</param>
    /// <param name="health">The health that the unit gets, up to the limit for resurrected units.</param>
    /// <param name="abilityType">The ability that resurrects the unit. It is only published.</param>
    public void Execute(IEntity unit, HealType healType, List<IEntity> unitFeetTiles, int health, AbilityType? abilityType, ResurrectUnitOptions options)
    {
        // All checks come before the first change, so a refused request leaves the unit and the
        // board as they were.
        if (!CanResurrect(unit, healType, unitFeetTiles)) return;
        // The unit lost its effects when it died. Any that it has were added later, such as a stun by the deadly hit, and must not affect the living unit.
        if (unit.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Count > 0) Processor.RemoveEffects(unit);

        Events.StartGroup(GroupType.ResurrectUnit, unit.Id, "", null);
        var flags = unit.GetComponent<UnitFlagsComponent>();
        var unitComponent = unit.GetComponent<UnitComponent>();
        var owner = unit.GetOriginalPlayer(State);
        if (owner != null)
        {
            if (unit.HasTrait(UnitTrait.Hero))
            {
                var drafting = owner.GetComponent<DraftingComponent>();
                // Exactly one of two things happens for a hero: its entry among the dead units for
                // drafting is removed, or, if that call returns false, the debt grows by one.
                if (!drafting.RemoveUnitDeadForDrafting(unit.Id)) drafting.DraftingUnitDebt++;
            }
            var player = owner.GetComponent<PlayerComponent>();
            player.UnitIds.Add(unit.Id);
            player.RemovedUnitIds.Remove(unit.Id);
        }
        flags.Remove(UnitFlag.Dead);
        flags.Remove(UnitFlag.Downed);
        flags.Remove(UnitFlag.Overkilled);
        flags.Add(UnitFlag.ActiveAbilityUsed);
        flags.Add(UnitFlag.Resurrected);
        // The pools have to agree with the flags changed above. Registration for triggers follows,
        // so that the unit's abilities can react to the events raised further down.
        State.RemoveFromPools(unit, EntityPool.DeadUnits);
        State.AddToPools(unit, EntityPool.AliveUnits);
        Processor.RegisterEntityForTriggers(unit);

        // The old position is forgotten before the new tiles are taken, so the unit does not hold
        // both.
        UnitPlacement.ForgetPosition(unit, State);
        // AddScoreOperation limits damage score by these two collected values. Without the reset,
        // a unit whose damage score was used up in its first life would give none in its second.
        unitComponent.TotalNumAttacksReceived = 0;
        unitComponent.CollectedDamageScore = 0;
        unitComponent.CollectedDamageShare = 0;
        UnitPlacement.TakeTiles(unit, unitFeetTiles, BattleQuery, Processor);

        var healthComponent = unit.GetComponent<HealthComponent>();
        // The limit is the smaller of the initial health and the maximum for a group with one
        // member left. With 300 and 100, a request for 250 gives 100, and a request for 60 gives
        // 60.
        var maximum = Math.Min(healthComponent.InitialValue, BattleQuery.GetGroupUnitMaxHealthWithRemainingMembers(unit, 1));
        healthComponent.FillUp(Math.Min(health, maximum));
        Processor.UpdateUnitMembers(unit);

        // This must come before Publish, which derives the published number of available actions
        // from the NoActionAvailable flag.
        if (options.SkipEndTurn) flags.RemoveTurnFlags(removeNoActionAvailable: true, removeMoved: true);
        else Processor.FinishUnitTurn(unit);

        Publish(unit, owner, unitFeetTiles[0], abilityType);
        Events.FinishGroup();

        // The group is already closed, so events raised by these abilities come after the
        // resurrection and not inside it.
        Processor.InitializeActorAbilities(unit);
        Processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.UnitResurrected, null);
        RefreshEffects(RefreshEffectTrigger.UnitsChanged);
    }

    private void Publish(IEntity unit, IEntity? owner, IEntity tile, AbilityType? abilityType)
    {
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.Unit_Owner_Id, (owner?.Id ?? EntityId.NO_ENTITY).Int() },
            { TagKey.Unit_IsSummoned, unit.GetParent(State, root: false) != null ? 1 : 0 },
            { TagKey.Unit_Foot_Tile_Id_1, tile.Id.Int() },
            { TagKey.UnitStats_NumberOfMembers, unit.GetNumberOfMembers() },
        };
        // An AbilityType may carry an active or a triggered ability, and a tag is added only for
        // what is present. A null abilityType adds neither.
        if (abilityType?.ActiveAbility is { } active) tags.Add(TagKey.Active_Ability_Type, (int)active);
        if (abilityType?.TriggeredAbility is { } triggered) tags.Add(TagKey.Passive_Ability_Type, (int)triggered);
        Events.Action(StepType.Resurrect, unit.Id, tags);
        Events.Action(StepType.ChangeStats, unit.Id, unit.GetFullStateUpdateTags());
        Events.Action(StepType.ChangeStats, unit.Id, new() { { TagKey.UnitStats_ActionsAvailable, unit.HasFlag(UnitFlag.NoActionAvailable) ? 0 : 1 } });
        ActorSetup.PublishAbilities(unit, Events);
    }

    /// <summary>
    /// Returns true only if each check passes; the first one that fails logs its reason and ends
    /// the method. Tiles are checked singly before their number is compared with the feet of the
    /// unit.
    /// </summary>
    private bool CanResurrect(IEntity unit, HealType healType, List<IEntity> tiles)
    {
        if (!unit.IsDead(State)) return Refuse("Trying to resurrect a unit that is not dead");
        if (!BattleQuery.CanBeResurrected(unit, healType)) return Refuse("Trying to resurrect a unit that cannot be resurrected");
        foreach (var tile in tiles)
        {
            // The null check must stay first, because the checks below use the tile.
            if (tile == null) return Refuse("Trying to resurrect unit to non-existing tile");
            if (!BattleQuery.IsWalkableTile(tile))
            {
                LogError("Trying to resurrect unit to unwalkable tile", StackDict.New(
                    "unit", Describe(unit), "tileIds", tiles.GetIds().ToStringIncludingContent()));
                return false;
            }
            if (!tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
                return Refuse("Trying to resurrect unit to an occupied tile");
        }
        var feetCount = unit.GetFeetCount();
        if (feetCount != tiles.Count) return Refuse($"Trying to resurrect unit with {feetCount} feet to {tiles.Count} tiles");
        // Refuse returns false, so a reserved tile is logged and makes the whole expression false,
        // while a free one skips the call.
        return !BattleQuery.IsTileReservedForAnotherUnit(tiles, unit) || Refuse("Trying to resurrect unit to a reserved tile");
    }

    /// <summary>
    /// Returns false in every case, so that a check can log and fail in one expression.
    /// </summary>
    private bool Refuse(string reason)
    {
        LogError(reason);
        return false;
    }
}

/// <summary>Saves a unit at the moment of its death, with the revival that an ability has prepared.</summary>
public sealed class ReviveUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity unit)
    {
        var unitComponent = unit.GetComponent<UnitComponent>();
        // The revival must have been stored on the unit beforehand. Without one there is no health
        // or position to apply, so nothing changes.
        if (unitComponent.PendingRevive is not { } revive)
        {
            LogError("ReviveUnitOperation: Trying to revive a unit but it has no pending revive");
            return;
        }
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Revived unit {0}", unit);

        var source = revive.TriggeringAbilityOrEffect;
        // The outer group exists only if the revival has a source. The same condition guards the
        // second FinishGroup at the end, and the two must stay in step.
        if (source != null) Events.StartGroup(GroupType.Ability_Power, revive.TriggeringCaster ?? EntityId.NO_ENTITY, source.ToString(), unit.Id);
        Events.StartGroup(GroupType.ReviveUnit, unit.Id, "", null);

        // The prepared health is only a request: with 80 prepared and a maximum of 50, the unit
        // gets 50.
        var health = Math.Min(revive.Health, BattleQuery.GetMaximumReviveHealth(unit));
        Processor.TransformUnit(unit, [new StatModifier(StatType.Health, StatPart.Current, health)], isHidden: false);
        Processor.UpdateUnitMembers(unit);
        // Effects whose action has KeepOnRevive set survive; the unit's other effects go.
        Processor.RemoveEffects(unit, new RemoveEffectsOptions { FilterByKeepOnRevive = true });
        var flags = unit.GetComponent<UnitFlagsComponent>();
        flags.Remove(UnitFlag.Downed);
        flags.Remove(UnitFlag.Overkilled);
        Processor.FinishUnitTurn(unit);

        var tags = new OrderedDictionary<TagKey, int>();
        // Moving is optional. It needs both the tiles and the main tile; otherwise the unit stays
        // where it is and the Revive event carries no tile tag.
        if (revive.Position is { Tiles: { } tiles, MainTile: { } tile })
        {
            UnitPlacement.ForgetPosition(unit, State);
            UnitPlacement.TakeTiles(unit, tiles, BattleQuery, Processor);
            var moved = new AbilityEntities(caster: unit, actor: unit, target: unit, casterTiles: unit.GetUnitFeet(State), targetTiles: tiles);
            Processor.EvaluateAbilities(EventTriggerType.UnitPositionChanged_1, moved);
            Processor.EvaluateAbilities(EventTriggerType.UnitPositionChanged_2, moved);
            tags.Add(TagKey.Unit_Foot_Tile_Id_1, tile.Id.Int());
        }
        Processor.EvaluateAbilities(EventTriggerType.UnitRevived, new(caster: unit, actor: unit, target: unit, currentAbilityOrEffect: source));
        Events.Action(StepType.Revive, unit.Id, tags);

        Events.FinishGroup();
        if (source != null) Events.FinishGroup();
        // Cleared last, so the revival stays readable during the steps above. A second call
        // without a new revival then stops at the check at the top.
        unitComponent.PendingRevive = null;
    }
}

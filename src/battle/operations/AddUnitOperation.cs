/*
 * Creates a unit entity, configures it from the spawn options and puts it on its tiles. Execute
 * checks the tiles first, so a refusal leaves nothing half built, then sets parent, traits,
 * ability levels and owner on the entity before it enters the match state. Stats, health, feet and
 * position follow, then the pools and trigger registration, then the events for the output stream.
 * The triggers for the unit's arrival are evaluated last, in Announce, when the unit is complete
 * and published.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Brings a new unit onto the board. All units of a battle are created here.</summary>
public sealed class AddUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>The number of tags that the output stream has for feet.</summary>
    private const int MaxFootTags = 7;

    /// <param name="unitFeetTileIds">The tiles to stand on, the main one first.</param>
    /// <param name="playerEntityId"><see cref="EntityId.NO_ENTITY"/> for a unit without owner.</param>
    /// <returns>Null when the unit can't stand on the tiles or is not configured.</returns>
    public IEntity? Execute(string unitId, List<EntityId> unitFeetTileIds, EntityId playerEntityId, SpawnSource source, AddUnitOptions options)
    {
        var tiles = State.Get(unitFeetTileIds);
        if (!CanStandOn(tiles, unitId, playerEntityId, source, options)) return null;

        // The match hands out the ids, here and for each foot in PutOnTiles. This id is used up
        // even when Build returns null.
        var match = State.GetMatch();
        var unit = Services.Factory.Build((EntityId)match.NextId(), EntityType.Unit, unitId);
        if (unit == null) return null;

        // Asked once and kept, so that the group is finished below exactly when it was started
        // here.
        var isGrouped = BattleQuery.UseGroupForAddUnit();
        if (isGrouped) Events.StartGroup(GroupType.AddUnit, unit.Id, "", null);

        ActorSetup.InitializeAbilitiesStatus(unit, AbilitiesDatabase);
        var unitComponent = unit.GetComponent<UnitComponent>();
        unitComponent.Group = options.Group ?? 0;
        unitComponent.SpawnSource = source;
        unitComponent.IsBoss = options.IsBoss;

        // A parent id that the state doesn't know gives null. The unit is then treated as one
        // without parent: it gets no link and no inherited levels, and it may become a Hero by
        // default.
        var parent = options.Parent is { } parentId ? State.Get(parentId) : null;
        if (parent != null) JoinParent(unit, parent);
        var isClone = options.IsClone || parent.HasTrait(UnitTrait.Clone);
        AddUnitTypeTraits(unitComponent, options.OverrideType, parent != null);

        // Runs after JoinParent, so an explicit level replaces the one inherited from the parent.
        // The multiplier counts only together with a level and is 100 percent when left out.
        if (options.OverrideAbilitiesLevel is { } abilitiesLevel)
        {
            var abilityState = new AbilityState(abilitiesLevel, options.OverrideAbilitiesVariableMultiplierPercentage ?? 100);
            SetActiveAbilitiesState(unit, abilityState);
            foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            {
                ability.AbilityState.Level = abilityState.Level;
                ability.AbilityState.VariableMultiplierPercentage = abilityState.VariableMultiplierPercentage;
            }
        }
        unitComponent.QuestUnitId = options.OverrideQuestId ?? unitComponent.QuestUnitId;
        unitComponent.Level = options.OverrideLevel ?? unitComponent.Level;

        // Ownership is stored on both sides, in the player's unit list and in the unit's owner
        // component. Without an owner neither is touched.
        var owner = State.Get(playerEntityId);
        if (owner != null)
        {
            owner.GetComponent<PlayerComponent>().UnitIds.Add(unit.Id);
            unit.GetComponent<OwnerComponent>().PlayerEntityId = playerEntityId;
        }
        // A unit that was drafted during a turn takes part in that turn.
        if (source == SpawnSource.Drafting && State.GetMatchTurn().CurrentTurnStage != TurnStage.Draft) unitComponent.StartedTurns = 1;

        State.Add(unit);
        if (options.OverrideStats != null) unit.ApplyStatModifiers(options.OverrideStats);
        // Comes after the stat overrides, so that a health changed by them is checked too.
        EnsureHealth(unit, unitId, source, options);
        unit.GetComponent<NumberOfMembersComponent>().RemainingValue = BattleQuery.GetGroupUnitRemainingMemberCount(unit);

        PutOnTiles(unit, unitComponent, tiles, match, unitId, source, options);

        // The pools and the trigger registration follow the placement, so steppables hit in
        // PutOnTiles are dealt with before the new unit is listed here as alive.
        State.AddToPools(unit, EntityPool.AllUnits, EntityPool.AliveUnits);
        if (ActorSetup.ReactsToTriggers(unit)) Processor.RegisterEntityForTriggers(unit);
        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Adding unit {0} to {1}", unit, tiles.ToStringIncludingContent());

        Publish(unit, unitComponent, unitFeetTileIds, playerEntityId, source, options, isClone);
        if (unit.HasTriggeredAbility(TriggeredAbilityType.ArmouredMight))
            unitComponent.CurrentRotation = ArmouredMight_MoveAbility.GetStartRotation(unit, State, BattleQuery, Random);
        // The group closes before the rarity change and the reactions in Announce, so their events
        // don't fall into it.
        if (isGrouped) Events.FinishGroup();

        if (options.TransformToCurrentRarity && owner?.GetComponent<PlayerComponent>().CurrentRarity is { } rarity)
            Processor.TransformUnitToRarity(unit, rarity);

        Announce(unit, tiles, owner, source, options);
        return unit;
    }

    private bool CanStandOn(List<IEntity> tiles, string unitId, EntityId playerEntityId, SpawnSource source, in AddUnitOptions options)
    {
        // A steppable unit on a tile doesn't block a spawn by an ability, nor one with
        // AllowSteppables. For a drafted unit without that option the same tile counts as
        // occupied.
        var allowSteppables = source == SpawnSource.Ability || options.AllowSteppables;
        foreach (var tile in tiles)
        {
            if (!BattleQuery.IsWalkableTile(tile))
            {
                LogError("Trying to add unit to unwalkable tile", StackDict.New(
                    "tile", Describe(tile), "unitIdToAdd", unitId, "playerEntityId", playerEntityId, "source", source, "options", options));
                return false;
            }
            if (!tile.IsEmpty() && !(allowSteppables && tile.HasSteppableUnit(State)))
            {
                LogError("Trying to add unit to occupied tile", StackDict.New(
                    "tile", Describe(tile), "tileContent", tile.GetUnit(State), "unitIdToAdd", unitId, "source", source, "options", options));
                return false;
            }
        }
        // A reserved tile is a quiet refusal: unlike the other checks, it writes no error to the
        // log.
        foreach (var tile in tiles)
            if (tile.IsTileReserved()) return false;

        // Only a drafting spawn names its player to the check. Other sources ask with NO_ENTITY,
        // even when the unit has an owner.
        var draftingPlayer = source == SpawnSource.Drafting ? playerEntityId : EntityId.NO_ENTITY;
        foreach (var tile in tiles)
        {
            if (!tile.IsTilePendingDrafting(State, draftingPlayer)) continue;
            LogError("Trying to add unit to tile that is reserved for drafting", StackDict.New("tile", tile, "source", source));
            return false;
        }
        return true;
    }

    private static void JoinParent(IEntity unit, IEntity parent)
    {
        if (parent.TryGetComponent<ParentComponent>(out var children)) children.ChildrenIds.Add(unit.Id);
        unit.GetComponent<ChildComponent>().ParentId = parent.Id;
        if (parent.IsActor()) InherentAbilitiesLevelFromParent(unit, parent);
    }

    /// <summary>The unit's abilities get the highest level among the parent's abilities of their kind.</summary>
    private static void InherentAbilitiesLevelFromParent(IEntity unit, IEntity parent)
    {
        // The search starts from level 1 and takes only a strictly higher level. Parent levels 1,
        // 3 and 2 give 3, and a parent without active abilities gives 1. The variable multiplier
        // comes along with the winning state and is not compared.
        var best = new AbilityState(1);
        foreach (var ability in parent.GetComponent<ActiveAbilityComponent>().Abilities)
            if (ability.AbilityState.Level > best.Level) best = ability.AbilityState;
        SetActiveAbilitiesState(unit, best);

        // Starts afresh, so a high active ability doesn't raise the triggered ones.
        best = new AbilityState(1);
        foreach (var ability in parent.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (ability.AbilityState.Level > best.Level) best = ability.AbilityState;
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities) ability.AbilityState = best;
    }

    private static void SetActiveAbilitiesState(IEntity unit, AbilityState abilityState)
    {
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
            ability.SetState(abilityState.Level.GetValue(), abilityState.VariableMultiplierPercentage);
    }

    private static void AddUnitTypeTraits(UnitComponent unit, UnitOverrideType? overrideType, bool hasParent)
    {
        // The default applies only if nothing else has settled the type. Without an override, a
        // unit that has a parent, or that was built with NPC or Summon, keeps its traits as they
        // are.
        if (overrideType == null && !hasParent && !unit.HasTrait(UnitTrait.NPC) && !unit.HasTrait(UnitTrait.Summon)) overrideType = UnitOverrideType.Hero;
        if (overrideType == null) return;
        // The three traits exclude each other here. An override of NPC on a unit built as Hero
        // adds NPC and removes Hero and Summon.
        Set(UnitTrait.Hero, overrideType == UnitOverrideType.Hero);
        Set(UnitTrait.NPC, overrideType == UnitOverrideType.NPC);
        Set(UnitTrait.Summon, overrideType == UnitOverrideType.Summon);

        void Set(UnitTrait trait, bool present)
        {
            if (present) unit.Traits.Add(trait);
            else unit.Traits.Remove(trait);
        }
    }

    private void EnsureHealth(IEntity unit, string unitId, SpawnSource source, in AddUnitOptions options)
    {
        var health = unit.GetComponent<HealthComponent>();
        if (unit.IsSteppable() || health is { MaximumValue: >= 1, RemainingValue: >= 1 }) return;
        // A unit without any maximum is initialised to 1. A unit with a maximum of 50 and 0
        // remaining keeps its 50 and starts with 1.
        if (health.MaximumValue < 1) health.Initialize(1);
        // With 0 health the unit would stay on the board for ever, neither alive nor dead.
        else health.RemainingValue = 1;
        Logger.Log("Added a unit with 0 health. Overriding with 1.", LogTopic.BattleLogic, LogLevel.Warning, UnitData(unitId, source, options));
    }

    private void PutOnTiles(
        IEntity unit, UnitComponent unitComponent, List<IEntity> tiles, MatchComponent match, string unitId, SpawnSource source, in AddUnitOptions options)
    {
        // Collected before the placement, since the steppables are taken off these tiles below.
        // The error that may follow is only logged; the unit is placed all the same.
        var steppables = BattleQuery.GetSteppableUnits(tiles);
        // Only abilities may replace one decoy by another.
        if (steppables.Count > 0 && unit.IsSteppable() && source != SpawnSource.Ability)
            LogError("Added Steppable on top of another Steppable", UnitData(unitId, source, options));

        // Builds one foot per tile in the order of the tiles, so the first foot belongs to the
        // main tile. Two tiles give two feet, each with its own id and a link back to the unit.
        unitComponent.ClearFeet();
        for (var i = 0; i < tiles.Count; i++)
        {
            var foot = Blueprints.UnitFoot((EntityId)match.NextId());
            State.Add(foot);
            unitComponent.AddFoot(foot.Id);
            foot.GetComponent<UnitFootComponent>().UnitId = unit.Id;
        }

        Processor.RemoveUnitsFromTiles(steppables, removeTileFromUnit: false);
        Processor.SetUnitPosition(unit, tiles, resetPreviousTile: true);
        // Outside a running match, or with another source, the steppables only leave their tiles
        // and take no damage here.
        if (match.Stage == MatchStage.Running && source is (SpawnSource.Drafting or SpawnSource.Ability)) KillSteppableUnits(unit, steppables);
    }

    private void KillSteppableUnits(IEntity unit, OrderedSet<IEntity> steppables)
    {
        foreach (var steppable in steppables)
        {
            // The result is written out instead of being rolled: 1 point of health damage, nothing
            // on armour or shield, no block or evasion. The new unit counts as the source.
            var hit = new DamageAppliedResult(
                DamageType.Physical, DamageProfileType.Physical, hitIndex: 0, isFirstDamagingHit: true, healthDamage: 1, armorDamage: 0, shieldDamage: 0,
                didBlock: false, didEvade: false, didCrit: false, didOverkill: false, isForceOverkill: false, isPreventLeftoverHits: false,
                failedBlockIds: [], new DamageSource(unit.Id, null, DamageReason.Steppable, null), initialDamage: 1);
            Processor.ApplyDamage(unit, steppable, hit, skipDamageEventTrigger: false);
        }
    }

    private void Publish(
        IEntity unit, UnitComponent unitComponent, List<EntityId> tileIds, EntityId playerEntityId, SpawnSource source, in AddUnitOptions options, bool isClone)
    {
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.Unit_Owner_Id, playerEntityId.Int() },
            { TagKey.Unit_IsSummoned, unit.GetComponent<ChildComponent>().ParentId != EntityId.NO_ENTITY ? 1 : 0 },
            { TagKey.Unit_SpawnSource, (int)source },
            { TagKey.UnitStats_IsBoss, unitComponent.IsBoss ? 1 : 0 },
            { TagKey.Unit_Parent_Id, (options.Parent ?? EntityId.NO_ENTITY).Int() },
        };
        ActorSetup.AddFootTileTags(tags, tileIds, 0, MaxFootTags);
        Events.Action(StepType.AddUnit, unit.Id, tags);

        // The clone traits change after the AddUnit step and before the full state is sent, so
        // that the state below already holds them.
        if (isClone) AddMiscTraits(unit, unitComponent);
        Events.Action(StepType.ChangeStats, unit.Id, unit.GetFullStateUpdateTags());
        ActorSetup.PublishAbilities(unit, Events);
    }

    private void AddMiscTraits(IEntity unit, UnitComponent unitComponent)
    {
        Processor.AddTrait(unit, UnitTrait.Clone, isTemporary: false);
        // Runs backwards because removing a trait shortens the list. Going forwards, removing
        // index 1 would move index 2 into its place and skip it.
        for (var i = unitComponent.Traits.Count - 1; i >= 0; i--)
            if (StaticBattleRules.Trait.IsNotInheritedWhenCloned(unitComponent.Traits[i]))
                Processor.RemoveTrait(unit, unitComponent.Traits[i], isTemporary: false);
    }

    private void Announce(IEntity unit, List<IEntity> tiles, IEntity? owner, SpawnSource source, in AddUnitOptions options)
    {
        // Outside a running match there is no ability setup, no instant behaviour and no drafting
        // debt. Units from the initial operations or the deployment get a trigger of their own
        // instead of UnitAdded.
        if (!State.IsMatchRunning())
        {
            if (source is SpawnSource.InitialOperations or SpawnSource.Deployment)
                Processor.EvaluateAbilitiesImmediately(
                    EventTriggerType.InitialMatchUnitAdded, new(actor: unit, caster: unit, target: unit, targetTiles: tiles));
            return;
        }

        var entities = new AbilityEntities(actor: unit, caster: unit, target: unit, activeTarget: unit, targetTiles: tiles);
        if (options.InstantBehaviour != null)
        {
            Processor.PauseAutomaticEffectUpdates();
            options.InstantBehaviour.Execute(entities, Processor);
            Processor.UnpauseAutomaticEffectUpdates();
        }
        // A hero that came without a draft costs its owner the draft after the next death.
        if (source != SpawnSource.Drafting && unit.HasTrait(UnitTrait.Hero) && owner != null) owner.GetComponent<DraftingComponent>().DraftingUnitDebt++;

        // The unit's abilities are initialised before UnitAdded is evaluated, so that they can
        // react to the arrival of their own unit. Updates stay paused over both steps, and the
        // refresh comes once they are allowed again.
        Processor.PauseAutomaticEffectUpdates();
        Processor.InitializeActorAbilities(unit);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.UnitAdded, entities);
        Processor.UnpauseAutomaticEffectUpdates();
        RefreshEffects(RefreshEffectTrigger.UnitsChanged);
    }

    private static StackDict<string, SpawnSource, EntityId?, NoType, NoType> UnitData(string unitId, SpawnSource source, in AddUnitOptions options) =>
        StackDict.New("unitIdToAdd", unitId, "source", source, "isSummonedBy", options.Parent);
}

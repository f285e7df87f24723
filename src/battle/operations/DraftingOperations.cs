/*
 * Runs unit drafts from offer to placement. NextDraftingOperation and NextResurrectDraftOperation
 * check whether a draft is due, collect options, find a landing tile and open the draft;
 * PickUnitOperation then places the chosen unit, closes the draft and asks for the next one.
 * RerollDraftOptionOperation swaps the options in between. The open draft lives in the player's
 * DraftingComponent, and while one is pending neither operation opens another. Options are list
 * indices: into Draftings for a standard draft, into RemovedUnitIds for a resurrect draft, so the
 * mode must always be stored with them.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Offers units to the current player, and reserves the tile for the chosen one.</summary>
public abstract class ADraftingOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The search covers the spawn tile itself and the rings at distance 1 to 9 around it.
    /// </summary>
    private const int MaxSpawnDistance = 9;

    /// <summary>The player's spawn point and the free tile nearest to it; <see cref="EntityId.NO_ENTITY"/> when there is none.</summary>
    protected (EntityId SourceTileId, EntityId TileId) FindNextSpawnPointForDrafting(IEntity player, bool allowEnemyUnit)
    {
        var spawnTiles = BattleQuery.GetSpawnTilesForPlayer(player);
        if (spawnTiles.Count == 0) return default;
        // The first spawn point that isn't meant for an original unit is preferred. A random one
        // is used only if there is no such point.
        var index = spawnTiles.FindIndex(spawnTile => !spawnTile.IsForOriginalUnit);
        if (index < 0) index = Random.Next(spawnTiles.Count);
        return spawnTiles[index].Tile is { } source ? (source.Id, FindEmptySpawnTile(source, player, allowEnemyUnit)) : default;
    }

    /// <summary>
    /// Rings are searched from the inside out and the first valid tile wins. Since the rings are
    /// asked only for empty or steppable tiles, a tile with an enemy on it can be returned just for
    /// the source tile, even if allowAnyUnit is true.
    /// </summary>
    protected EntityId FindEmptySpawnTile(IEntity sourceSpawnTile, IEntity player, bool allowAnyUnit)
    {
        if (IsValidSpawnTile(sourceSpawnTile, player, allowAnyUnit)) return sourceSpawnTile.Id;
        for (var distance = 1; distance <= MaxSpawnDistance; distance++)
            foreach (var tile in BattleQuery.GetTilesAtDistance(sourceSpawnTile, distance, onlyEmptyOrSteppable: true))
                if (IsValidSpawnTile(tile, player, allowAnyUnit))
                    return tile.Id;
        return EntityId.NO_ENTITY;
    }

    /// <summary>
    /// With allowEnemyUnit set, an occupied tile passes only if its unit is an enemy of the player,
    /// so a draft never targets the player's own units.
    /// </summary>
    protected bool IsValidSpawnTile(IEntity tile, IEntity player, bool allowEnemyUnit) =>
        tile.CanAddUnit(State, allowSteppable: false, allowTemporaryTile: false, allowAnyUnit: allowEnemyUnit)
        && (!allowEnemyUnit || tile.GetUnit(State) is not { } unit || unit.IsEnemy(player, State));

    /// <summary>
    /// Stores everything that PickUnitOperation reads later, then publishes it as one group. A
    /// replacedUnitId of NO_ENTITY marks a draft that no death has caused.
    /// </summary>
    protected void OpenDraft(IEntity player, DraftMode mode, List<int> options, EntityId replacedUnitId, EntityId sourceTileId, EntityId tileId)
    {
        var drafting = player.GetComponent<DraftingComponent>();
        drafting.PendingDraftingUnitIndices = options;
        drafting.CurrentDraftingMode = mode;
        drafting.PendingDraftingDeadUnitId = replacedUnitId;
        drafting.PendingDraftingTileId = tileId;

        Events.StartGroup(GroupType.System_UnitDrafting, player.Id, "", null);
        DraftOptions.Publish(Events, player, options);
        Events.Action(StepType.SpawnPointDraft, player.Id, new()
        {
            { TagKey.SpawnPointDraft_TileId, tileId.Int() },
            { TagKey.SpawnPointDraft_OriginalTileId, sourceTileId.Int() },
            { TagKey.UnitDraft_Mode, (int)mode },
        });
        Events.FinishGroup();
    }
}

/// <summary>Opens a draft from the player's list when one is due: in certain turns, or after a unit's death.</summary>
public sealed class NextDraftingOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ADraftingOperation(services, state, processor)
{
    /// <summary>
    /// May be called at any time, as it changes nothing unless a draft is due, options exist and a
    /// tile is found.
    /// </summary>
    public void Execute()
    {
        if (State.GetCurrentPlayer() is not { } player) return;
        var drafting = player.GetComponent<DraftingComponent>();
        if (drafting.IsPendingDraftingDecision || !drafting.HasRemainingDrafts() || !drafting.CanDraft()) return;
        var config = BattleQuery.GetPlayerConfiguration(player.GetComponent<PlayerComponent>().PlayerId).Drafting;
        if (!CanDraftUnit(drafting, config, out var replacedUnitId)) return;

        var options = DraftOptions.FindNextUnitsForDrafting(drafting.GetRemainingDrafts(), config, Random, BattleQuery);
        if (options.Count == 0) return;
        // In a configuration with random crash landing, the spawn point may be held by an enemy,
        // which PickUnitOperation kills on landing.
        var (sourceTileId, tileId) = FindNextSpawnPointForDrafting(player, config.IsRandomCrashLanding);
        // Without a tile nothing is stored or counted, so the draft stays due and a later call can
        // open it.
        if (tileId != EntityId.NO_ENTITY) OpenDraft(player, DraftMode.Standard, options, replacedUnitId, sourceTileId, tileId);
    }

    /// <summary>
    /// A death takes precedence over the turn list. It names the first dead unit on the list, which
    /// is struck off when the replacement is picked.
    /// </summary>
    private bool CanDraftUnit(DraftingComponent drafting, DraftConfiguration config, out EntityId replacedUnitId)
    {
        replacedUnitId = EntityId.NO_ENTITY;
        if (config.DraftAfterUnitDeath && drafting.HasUnitDeadsForDrafting())
        {
            replacedUnitId = drafting.UnitsDeadBeforeLastDrafting[0];
            return true;
        }
        var turn = State.TurnsStartedByCurrentPlayer();
        // A turn can be listed several times to grant several drafts. With DraftInTurns 1, 3, 3
        // and DraftedTurns 1, turn 3 compares 0 < 2 and then, after one pick, 1 < 2; after the
        // second pick 2 < 2 fails and no more drafts open.
        return Count(drafting.DraftedTurns, turn) < Count(config.DraftInTurns, turn);
    }

    private static int Count(List<int> turns, int turn)
    {
        var count = 0;
        foreach (var listed in turns)
            if (listed == turn)
                count++;
        return count;
    }
}

/// <summary>Opens a draft from the player's own fallen heroes. Each such draft costs a point.</summary>
public sealed class NextResurrectDraftOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ADraftingOperation(services, state, processor)
{
    /// <summary>
    /// Needs at least one point and no open draft of either kind.
    /// </summary>
    public void Execute()
    {
        if (State.GetCurrentPlayer() is not { } player) return;
        var drafting = player.GetComponent<DraftingComponent>();
        if (drafting.ResurrectDraftingPoints < 1 || drafting.IsPendingDraftingDecision) return;
        var options = FindNextUnitsForDrafting(player.GetComponent<PlayerComponent>().RemovedUnitIds);
        // There are no options when all fallen heroes have been resurrected in another way.
        if (options.Count == 0) return;
        var (sourceTileId, tileId) = FindNextSpawnPointForDrafting(player, allowEnemyUnit: false);
        if (tileId == EntityId.NO_ENTITY) return;
        // The point is spent when the draft opens, not at the pick, and only once options and a
        // tile are certain, so a failed attempt costs nothing.
        drafting.ResurrectDraftingPoints--;
        OpenDraft(player, DraftMode.Resurrect, options, EntityId.NO_ENTITY, sourceTileId, tileId);
    }

    /// <summary>
    /// Returns positions in the given list, not ids. If the second of three removed units is a
    /// summon and the others are heroes that can be resurrected, the result is 0 and 2.
    /// PickUnitOperation looks the positions up in the same list, so its order must not change
    /// while the draft is open.
    /// </summary>
    private List<int> FindNextUnitsForDrafting(List<EntityId> removedUnitIds)
    {
        var options = new List<int>();
        for (var i = 0; i < removedUnitIds.Count; i++)
            // Units that have fled or can't be resurrected would only take the place of better options.
            if (State.Get(removedUnitIds[i]) is { } unit && BattleQuery.CanBeResurrected(unit, HealType.Any)
                && unit.HasTrait(UnitTrait.Hero) && !unit.HasTrait(UnitTrait.Summon) && !unit.HasTrait(UnitTrait.Steppable))
                options.Add(i);
        return options;
    }
}

/// <summary>Brings the chosen unit onto the reserved tile and closes the draft.</summary>
public sealed class PickUnitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="unitIndex">An index into the player's draftings or removed units; null for a random option.</param>
    /// <param name="continuePhase">Whether a turn that waits for the pick goes on.</param>
    public void Execute(int? unitIndex, bool continuePhase)
    {
        if (State.GetCurrentPlayer() is not { } player) return;
        var drafting = player.GetComponent<DraftingComponent>();
        // Without an open draft the pick is ignored, so a repeated call does no harm.
        if (!drafting.IsPendingDraftingDecision) return;
        // The random pick is made among the offered options only.
        var index = unitIndex ?? Random.NextElement(drafting.PendingDraftingUnitIndices);
        if (drafting.CurrentDraftingMode == DraftMode.Resurrect) ExecuteResurrectDraft(index, player, drafting);
        else if (drafting.CurrentDraftingMode == DraftMode.Standard) ExecuteStandardDraft(index, continuePhase, player, drafting);
    }

    /// <summary>
    /// Every early return leaves the draft pending, so the player can still pick. Cost, kill and
    /// placement come first; the draft is marked as used only after the unit has been added.
    /// </summary>
    private void ExecuteStandardDraft(int index, bool continuePhase, IEntity player, DraftingComponent drafting)
    {
        // The index may come from an opponent or a recording, so it is checked.
        if (index < 0 || index >= drafting.Draftings.Count || drafting.Draftings[index].Drafted) return;
        if (State.Get(drafting.PendingDraftingTileId) is not { } tile) return;
        var playerComponent = player.GetComponent<PlayerComponent>();
        var isCrashLanding = false;
        // The tile was chosen when the draft opened and may be occupied by now, or it may have
        // been chosen with an enemy on it. An occupant is acceptable only with random crash
        // landing.
        if (!CanLand(tile))
        {
            isCrashLanding = BattleQuery.GetPlayerConfiguration(playerComponent.PlayerId).Drafting.IsRandomCrashLanding && tile.GetUnit(State) != null;
            if (!isCrashLanding)
            {
                LogTileNotFree();
                return;
            }
        }

        if (drafting.DraftingCost > 0) Processor.RemoveReinforcementPoint(player, drafting.DraftingCost);
        Events.StartGroup(GroupType.System_PickUnit, player.Id, "", null);
        if (isCrashLanding && tile.GetUnit(State) is { } unit)
        {
            // The occupant is passed as its own killer, so the drafting player isn't named as the
            // one who killed it.
            Processor.KillUnit(unit, unit, KillUnitOperationOptions.ForReplaceUnit);
            // The kill doesn't guarantee a free tile, since abilities that react to it may save
            // the unit or bring it back.
            if (!CanLand(tile))
            {
                LogTileNotFree();
                // Removing a negative amount refunds the cost: with a cost of 2, first 2 and then
                // -2 is removed.
                if (drafting.DraftingCost > 0) Processor.RemoveReinforcementPoint(player, -drafting.DraftingCost);
                // The group opened above has to be closed on this way out too.
                Events.FinishGroup();
                return;
            }
        }
        PublishPick(player, tile);
        var unitId = drafting.Draftings[index].UnitId;
        // If the player has a current rarity, the configured id is replaced by one that carries
        // this rarity.
        if (playerComponent.CurrentRarity is { } rarity) unitId = new UnitConfigId(unitId, rarity, isBorrowed: false).ToConfigId();
        CheckUnit(Processor.AddUnit(unitId, [tile.Id], player.Id, SpawnSource.Drafting, new AddUnitOptions { AllowSteppables = true }).UnitAdded);

        // A replacement for a dead unit doesn't use up the draft of the turn. Only a draft due by
        // turn is added to DraftedTurns, which NextDraftingOperation compares with the
        // configuration.
        if (drafting.PendingDraftingDeadUnitId != EntityId.NO_ENTITY) drafting.RemoveUnitDeadForDrafting(drafting.PendingDraftingDeadUnitId);
        else drafting.DraftedTurns.Add(State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id));
        drafting.RegisterUnitDrafted(index);
        // Must happen before the checks below, which open nothing while a draft is pending.
        drafting.ClearPendingDrafting();
        Events.FinishGroup();

        // The standard draft is checked first. If it opens, the resurrect draft has to wait until
        // that pick is done.
        Processor.VerifyNextDrafting();
        Processor.VerifyNextResurrectDrafting();
        if (continuePhase) Processor.ContinueTurnPhase(null, forceEndTurn: false, isManual: false);
    }

    /// <summary>
    /// Nothing is paid here, as the point was taken when the draft opened. An index out of range or
    /// a missing unit or tile leaves the draft open.
    /// </summary>
    private void ExecuteResurrectDraft(int index, IEntity player, DraftingComponent drafting)
    {
        var removedUnitIds = player.GetComponent<PlayerComponent>().RemovedUnitIds;
        if (index < 0 || index >= removedUnitIds.Count || State.Get(removedUnitIds[index]) is not { } unit) return;
        if (State.Get(drafting.PendingDraftingTileId) is not { } tile) return;
        CheckUnit(unit);
        Events.StartGroup(GroupType.System_PickUnit, player.Id, "", null);
        PublishPick(player, tile);
        Processor.ResurrectUnit(unit, HealType.Any, tile, int.MaxValue, null);
        // The flags of the turn in which the unit fell are cleared so that it can act again, and
        // the event below tells listeners the same.
        unit.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: true, removeMoved: true);
        Events.Action(StepType.ChangeStats, unit.Id, new() { { TagKey.UnitStats_TurnFinished, 0 } });
        drafting.ClearPendingDrafting();
        Events.FinishGroup();
        Processor.VerifyNextResurrectDrafting();
    }

    /// <summary>
    /// More lenient than the check that reserved the tile: a steppable may be there, but any other
    /// unit blocks the landing.
    /// </summary>
    private bool CanLand(IEntity tile) => tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false);

    private void PublishPick(IEntity player, IEntity tile) =>
        Events.Action(StepType.PickUnit, player.Id, new() { { TagKey.SpawnPointDraft_TileId, tile.Id.Int() } });

    private void LogTileNotFree() => LogError("PickUnitOperation: Drafting tile is not free, can not place unit");

    /// <summary>
    /// A steppable is only reported. The pick goes on regardless.
    /// </summary>
    private void CheckUnit(IEntity? unit)
    {
        if (unit != null && unit.HasTrait(UnitTrait.Steppable))
            LogError("PickUnitOperation: Drafted a Steppable Unit. This should not be allowed.", StackDict.New("unitId", unit.GetUnitId()));
    }
}

/// <summary>Replaces the options of the open draft with other ones.</summary>
public sealed class RerollDraftOptionOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Replaces only the options. Mode, tile and replaced unit of the open draft stay as they are.
    /// </summary>
    public void Execute()
    {
        if (State.GetCurrentPlayer() is not { } player) return;
        var drafting = player.GetComponent<DraftingComponent>();
        var config = BattleQuery.GetPlayerConfiguration(player.GetComponent<PlayerComponent>().PlayerId).Drafting;
        if (!drafting.CanRerollDraftOption(config)) return;

        // The cost is read before RerolledDraftingAmount goes up, so it is based on the rerolls
        // made so far.
        Processor.RemoveReinforcementPoint(player, drafting.GetRerollDraftingCost(config));
        Events.StartGroup(GroupType.System_RerollDraftOption, player.Id, "", null);
        var remaining = drafting.GetRemainingDrafts();
        // The options on offer are taken out first, so none of them can come back in this reroll.
        // With 5 units left, 3 on offer and 3 per draft, the new offer has just 2.
        remaining.RemoveAll(draft => drafting.PendingDraftingUnitIndices.Contains(draft.Index));
        drafting.PendingDraftingUnitIndices = DraftOptions.FindNextUnitsForDrafting(remaining, config, Random, BattleQuery);
        drafting.RerolledDraftingAmount++;
        DraftOptions.Publish(Events, player, drafting.PendingDraftingUnitIndices);
        Events.FinishGroup();
    }
}

/// <summary>
/// Chooses and publishes draft options in the same way for a newly opened standard draft and for a
/// reroll; resurrect drafts use only the publishing.
/// </summary>
internal static class DraftOptions
{
    /// <summary>
    /// The size of the group from which the first option is drawn when the configuration
    /// prioritizes.
    /// </summary>
    private const int PrioritizedUnits = 2;

    /// <summary>Draws the options of a draft from the remaining units, and removes them from that list.</summary>
    public static List<int> FindNextUnitsForDrafting(
        List<(int Index, string UnitId)> remainingDraftings, DraftConfiguration playerDraftConfig, IPseudoRNG random, IBattleQuery query)
    {
        // Without a set amount everything left is offered in its order. No random number is used,
        // and the list keeps its entries.
        if (playerDraftConfig.SelectionAmountPerDraft is not { } amount) return remainingDraftings.ConvertAll(draft => draft.Index);
        var options = new List<int>();
        var prioritized = playerDraftConfig.IsPrioritized ? GetPrioritizedList(remainingDraftings, query) : [];
        // Stops early when the list runs out, so there can be fewer options than the amount.
        while (options.Count < amount && remainingDraftings.Count > 0)
        {
            // Only the first option is drawn from the strongest units. With powers 5, 9, 7 and an
            // amount of 2, the first comes from indices 1 and 2; if it is 1, the second is drawn
            // from 0 and 2.
            if (options.Count == 0 && prioritized.Count > 0)
            {
                var index = prioritized[random.Next(0, prioritized.Count)];
                options.Add(index);
                // The entry is found by its Index, which differs from its position once units have
                // been drafted. Leaving it in the list could offer the same unit twice.
                remainingDraftings.RemoveAll(draft => draft.Index == index);
                continue;
            }
            var position = random.Next(0, remainingDraftings.Count);
            options.Add(remainingDraftings[position].Index);
            remainingDraftings.RemoveAt(position);
        }
        return options;
    }

    /// <summary>
    /// Sends one action per option, with the same index that PickUnitOperation expects back.
    /// </summary>
    public static void Publish(IStreamListener events, IEntity player, List<int> options)
    {
        foreach (var index in options) events.Action(StepType.UnitDraft, player.Id, new() { { TagKey.UnitDraft_UnitIndex, index } });
    }

    /// <summary>The strongest units. Among equally strong ones the first are taken.</summary>
    private static List<int> GetPrioritizedList(List<(int Index, string UnitId)> remainingDraftings, IBattleQuery query) =>
    [
        .. remainingDraftings.OrderByDescending(draft => query.GetUnitConfig(draft.UnitId)?.Power ?? 0).Take(PrioritizedUnits).Select(draft => draft.Index),
    ];
}

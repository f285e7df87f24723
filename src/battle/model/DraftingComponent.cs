namespace KalnBattle;

/// <summary>The units that a player brings into play during the match, and what that costs.</summary>
public sealed class DraftingComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(DraftingComponent)];

    /// <summary>The units that the player may draft, in configured order, and whether each has been drafted.</summary>
    public List<(string UnitId, bool Drafted)> Draftings = [];

    /// <summary>For each ordinary draft, the number of turns that the player had started by then.</summary>
    public List<int> DraftedTurns = [];

    public int RerolledDraftingAmount;
    public DraftMode CurrentDraftingMode;

    /// <summary>The dead unit that the pending draft replaces.</summary>
    public EntityId PendingDraftingDeadUnitId;

    /// <summary>Where the pending draft places its unit.</summary>
    public EntityId PendingDraftingTileId;

    /// <summary>The dead units that no draft has replaced yet, in order of death.</summary>
    public List<EntityId> UnitsDeadBeforeLastDrafting = [];

    /// <summary>The options of the pending decision: indices into the draftings, or into the removed units of a resurrect draft.</summary>
    public List<int> PendingDraftingUnitIndices = [];

    public int ResurrectDraftingPoints;
    public int DraftingCost;
    public int ReinforcementPoints;

    /// <summary>The number of coming deaths after which no unit may be drafted.</summary>
    public int DraftingUnitDebt;

    public bool IsPendingDraftingDecision => PendingDraftingUnitIndices.Count > 0;

    public override ComponentId GetComponentId() => ComponentId;

    public bool IsDraftingStarted() => IsPendingDraftingDecision;
    public bool CanDraft() => ReinforcementPoints >= DraftingCost;

    public List<(int Index, string UnitId)> GetRemainingDrafts()
    {
        var remaining = new List<(int, string)>();
        for (var i = 0; i < Draftings.Count; i++)
            if (!Draftings[i].Drafted)
                remaining.Add((i, Draftings[i].UnitId));
        return remaining;
    }

    public bool HasRemainingDrafts() => Draftings.Exists(draft => !draft.Drafted);

    public void AddUnitAvailableForDrafting(string unitId) => Draftings.Add((unitId, false));

    public void RegisterUnitDrafted(int unitDraftIndex) => Draftings[unitDraftIndex] = (Draftings[unitDraftIndex].UnitId, true);

    public void RegisterUnitDrafted(string unitId)
    {
        var index = Draftings.FindIndex(draft => !draft.Drafted && draft.UnitId == unitId);
        if (index >= 0) RegisterUnitDrafted(index);
    }

    /// <summary>Whether the player can have other options. False as well when all remaining options are on offer already.</summary>
    public bool CanRerollDraftOption(DraftConfiguration playerDraftConfig)
    {
        if (CurrentDraftingMode != DraftMode.Standard) return false;
        if (playerDraftConfig.SelectionAmountPerDraft >= GetRemainingDrafts().Count) return false;
        var cost = GetRerollDraftingCost(playerDraftConfig);
        // A reroll that costs something must leave enough for the draft itself.
        if (cost != 0 && ReinforcementPoints <= DraftingCost) return false;
        return ReinforcementPoints >= cost;
    }

    /// <summary>The first reroll is free.</summary>
    public int GetRerollDraftingCost(DraftConfiguration playerDraftConfig) =>
        RerolledDraftingAmount == 0 ? 0 : playerDraftConfig.RerollCost;

    public void ClearPendingDrafting()
    {
        PendingDraftingDeadUnitId = EntityId.NO_ENTITY;
        PendingDraftingTileId = EntityId.NO_ENTITY;
        CurrentDraftingMode = DraftMode.None;
        PendingDraftingUnitIndices.Clear();
    }

    public void AddUnitDeadForDrafting(EntityId unitId)
    {
        if (DraftingUnitDebt < 1) UnitsDeadBeforeLastDrafting.Add(unitId);
        else DraftingUnitDebt--;
    }

    public bool RemoveUnitDeadForDrafting(EntityId unitId) => UnitsDeadBeforeLastDrafting.Remove(unitId);
    public bool HasUnitDeadsForDrafting() => UnitsDeadBeforeLastDrafting.Count > 0;

    public override IComponent Copy()
    {
        var copy = (DraftingComponent)base.Copy();
        copy.Draftings = [.. Draftings];
        copy.PendingDraftingUnitIndices = [.. PendingDraftingUnitIndices];
        copy.DraftedTurns = [.. DraftedTurns];
        copy.UnitsDeadBeforeLastDrafting = [.. UnitsDeadBeforeLastDrafting];
        return copy;
    }
}

using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The offers in a draft. The units' IDs don't contain the rarity.</summary>
public sealed class UnitDraftingInfo
{
    public EntityId PlayerId;
    public DraftMode DraftMode;
    public AxialCoordinate OriginalSpawnPoint;
    public AxialCoordinate SelectedSpawnPoint;

    /// <summary>The unit on the tile where the new unit will land, which will kill it.</summary>
    public string? CrushedUnitId;

    public List<UnitDraftToChooseFrom> UnitsToChooseFrom = [];
    public List<string> UnitIdsThatDied = [];
    public List<string> RemainingUnitIds = [];
    public List<string> FightingUnitIds = [];

    /// <summary>Null if it would be below 1.</summary>
    public int? ReinforcementPointAmount;
    public int? ReinforcementShieldAmount;
    public int? ReinforcementShieldPct;

    /// <summary>The price of new offers; null if there are none.</summary>
    public int? RerollCost;
    public bool CanReroll;
}

/// <param name="LogicalIndex">The index for <see cref="IStateMachineActions.PickUnit"/>.</param>
public sealed record UnitDraftToChooseFrom(IUnitModel? UnitModel, int LogicalIndex);

using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What a player may choose from while drafting. Unit ids are those without rarity.</summary>
public sealed class UnitDraftingInfo
{
    public EntityId PlayerId;
    public DraftMode DraftMode;
    public AxialCoordinate OriginalSpawnPoint;
    public AxialCoordinate SelectedSpawnPoint;

    /// <summary>Who stands where the chosen unit comes down, and dies there.</summary>
    public string? CrushedUnitId;

    public List<UnitDraftToChooseFrom> UnitsToChooseFrom = [];
    public List<string> UnitIdsThatDied = [];
    public List<string> RemainingUnitIds = [];
    public List<string> FightingUnitIds = [];

    /// <summary>None below 1.</summary>
    public int? ReinforcementPointAmount;
    public int? ReinforcementShieldAmount;
    public int? ReinforcementShieldPct;

    /// <summary>None where nothing can be rerolled.</summary>
    public int? RerollCost;
    public bool CanReroll;
}

/// <param name="LogicalIndex">The index that <see cref="IStateMachineActions.PickUnit"/> takes.</param>
public sealed record UnitDraftToChooseFrom(IUnitModel? UnitModel, int LogicalIndex);

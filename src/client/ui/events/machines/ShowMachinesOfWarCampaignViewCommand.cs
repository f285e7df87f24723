using KalnMeta;

namespace KalnClient;

public delegate void OnEnhancementConfirmed(int tierIndex, int nodeIndex, Vector3 enhancementSourcePosition);

public sealed partial class MenuSystems
{
    internal ShowMachinesOfWarCampaignViewCommand MachinesOfWarMap => field ??= new(this);
}

/// <summary>Opens the map of a tier, and remembers the state before a battle or a raid until the map has shown the changes.</summary>
public sealed partial class ShowMachinesOfWarCampaignViewCommand(MenuSystems menus)
{
    /// <summary>The state before a battle, from which the map shows the changes.</summary>
    /// <param name="CurrentNodeOrBattleIndex">The node on the map, or the battle's index in a tier without a map.</param>
    public sealed record BeforeBattleData(
        int CurrentNodeOrBattleIndex, int CurrentBattleStars, int CurrentAmountOfUnitShards, int CurrentTotalStars, MachineOfWarMapNodeState? MapNodeState, bool Raided);

    private BeforeBattleData? _beforeBattleData;

    /// <param name="tierToShow">The tier; null for that of the run.</param>
    public void Execute(int? tierToShow = null)
    {
        var progression = menus.Player.MachinesOfWarEventProgression;
        var tier = tierToShow ?? progression.GetCurrentTier();
        if (tier == null || string.IsNullOrEmpty(progression.GetChosenUnit()) || !progression.HasLiveEventState(LiveEventState.Active, LiveEventState.Grace))
        {
            ResetBeforeBattleData();
            menus.viewCommandExecutor.ToBattleTab(true);
        }
        else menus.machinesOfWarCampaign.Get()!.Show(tier.Value);
    }

    public void SaveBeforeBattleData(BeforeBattleData data) => _beforeBattleData = data;
    public BeforeBattleData? GetBeforeBattleData() => _beforeBattleData;
    public void ResetBeforeBattleData() => _beforeBattleData = null;

    /// <summary>Whether the map itself shows a newly unlocked machine, after the battle's results.</summary>
    public bool ShouldSkipUnitUnlockSequence() => _beforeBattleData != null;
}

using KalnMeta;

namespace KalnClient;

public delegate void OnEnhancementConfirmed(int tierIndex, int nodeIndex, Vector3 enhancementSourcePosition);

public sealed partial class MenuSystems
{
    internal ShowMachinesOfWarCampaignViewCommand MachinesOfWarMap => field ??= new(this);
}

/// <summary>Leads to the map of a tier, and remembers how things stood when a battle or a raid began until the map has shown what that has changed.</summary>
public sealed partial class ShowMachinesOfWarCampaignViewCommand(MenuSystems menus)
{
    /// <summary>How things stood when a battle began, so that the map can show what it has changed.</summary>
    /// <param name="CurrentNodeOrBattleIndex">A node where the run has a map, else a battle of the tier.</param>
    public sealed record BeforeBattleData(
        int CurrentNodeOrBattleIndex, int CurrentBattleStars, int CurrentAmountOfUnitShards, int CurrentTotalStars, MachineOfWarMapNodeState? MapNodeState, bool Raided);

    private BeforeBattleData? _beforeBattleData;

    /// <param name="tierToShow">None means that of the run.</param>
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

    /// <summary>The map celebrates a new machine itself, when it comes to that.</summary>
    public bool ShouldSkipUnitUnlockSequence() => _beforeBattleData != null;
}

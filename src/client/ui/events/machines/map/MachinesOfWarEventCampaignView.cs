using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventCampaignView> machinesOfWarCampaign => field ??= Create<MachinesOfWarEventCampaignView>();
}

/// <summary>The map of a tier: its battles, gifts and chests, and the run through them.</summary>
public sealed class MachinesOfWarEventCampaignView : PageScreen
{
    private int _tier;

    private IMachinesOfWarEventProgression Event => Menus.Player.MachinesOfWarEventProgression;

    protected override string Title => "UI/MoW_Event_Name";
    protected internal override KalnTabType Tab => KalnTabType.Battle;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.RaidTicket, ResourceBarContentType.Gems];

    public void Show(int tierIndex)
    {
        _tier = tierIndex;
        Show();
    }

    /// <summary>During a run no way leads to the other tiers.</summary>
    public override void HandleOnBackButtonPressed()
    {
        if (Event.IsRunStarted(_tier)) ViewCommandExecutor.ToBattleTab(true);
        else ViewCommandExecutor.ShowMachinesOfWarEventScreen();
    }

    protected override void Build() { }
    protected override void Fill() { }
}

using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventScreen> machinesOfWarEvent => field ??= Create<MachinesOfWarEventScreen>();
}

/// <summary>The machines of the event, and the tiers of the one that was chosen. During a run its map takes the place of this page.</summary>
public sealed class MachinesOfWarEventScreen : PageScreen
{
    private IMachinesOfWarEventProgression Event => Menus.Player.MachinesOfWarEventProgression;

    protected override string Title => "UI/MoW_Event_Name";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.RaidTicket, ResourceBarContentType.Gems];

    public override void Show()
    {
        if (Event.GetCurrentTier() != null) Menus.MachinesOfWarMap.Execute();
        else if (!Event.HasLiveEventState(LiveEventState.Active)) ViewCommandExecutor.ToBattleTab(true);
        else base.Show();
    }

    protected override void Build() { }
    protected override void Fill() { }
}

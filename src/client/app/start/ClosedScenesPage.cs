
namespace KalnClient;

public sealed class ClosedScenesPage : MenuPage
{
    public override string Name => "closed";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("Maintenance", _ => ClosedScenes.BuildMaintenance()),
        ("Update", _ => Update(ForceUpdateReason.Global)),
        ("Update after another device", _ => Update(ForceUpdateReason.OtherDevice)),
        ("Disk full", _ => ClosedScenes.BuildDiskFull()),
        ("Suspended", _ => ClosedScenes.BuildSuspended()),
    ];

    private static void Update(ForceUpdateReason reason)
    {
        (ForceUpdateContainer.Reason, ForceUpdateContainer.Version) = (reason, "2.4");
        ClosedScenes.BuildForceClientUpdate();
    }
}


/*
 * Offers each closed scene as a named state of a menu page, so that it can be built without the
 * situation that normally leads to it. States that depend on static values set them first, because
 * the builders read them only while building.
 */
namespace KalnClient;

public sealed class ClosedScenesPage : MenuPage
{
    public override string Name => "closed";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("Maintenance", _ => ClosedScenes.BuildMaintenance()),
        ("Update", _ => Update(ForceUpdateReason.Global)),
        ("Update after another device", _ => Update(ForceUpdateReason.OtherDevice)),
        ("Disk full", _ => DiskFull(forContent: false)),
        ("No room for new content", _ => DiskFull(forContent: true)),
        ("Suspended", _ => ClosedScenes.BuildSuspended()),
    ];

    private static void DiskFull(bool forContent)
    {
        // Keeps its value after the scene is built, so both disk states set it explicitly.
        ClosedScenes.LacksRoomForContent = forContent;
        ClosedScenes.BuildDiskFull();
    }

    private static void Update(ForceUpdateReason reason)
    {
        (ForceUpdateContainer.Reason, ForceUpdateContainer.Version) = (reason, "2.4");
        ClosedScenes.BuildForceClientUpdate();
    }
}

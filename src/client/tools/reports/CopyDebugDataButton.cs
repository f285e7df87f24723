using System.Globalization;
using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Copies the data of the player, the build and the device for testers. The button is only there if the build is set up for it.</summary>
public static class CopyDebugDataButton
{
    internal const string Name = "CopyDebugData";

    public static void AddTo(EngineObject parent)
    {
        if (!BuildSettings.Current.showCopyDebugInfoButtonInSettings) return;
        Button button = null!;
        button = Act("UI/Settings_CopyDebugData", "button", parent, () =>
        {
            Devices.Clipboard = Describe(Globals.Get()?.gameServices?.GetUserId(), new());
            button.GetInChildren<TextLabel>(inactive: true)[0].Say("UI/Settings_Copied");
        }, "list");
        button.SceneObject.Name = Name;
    }

    internal static string Describe(string? userId, ActiveBuildSettings build) => string.Create(
        CultureInfo.InvariantCulture,
        $"User ID: {userId}\nDevice model: {Devices.Model}\nDevice OS: {Devices.OperatingSystem}\nBuild version: {build.VersionWithVersionCode}\nDebug Info: {build.DebugInfo}\nTime: {DateTime.Now:s}");
}

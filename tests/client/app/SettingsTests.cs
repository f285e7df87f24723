using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class SettingsTests : IDisposable
{
    public SettingsTests() => Settings.settingsFilename = $"settings-{Guid.NewGuid():N}.json";
    public void Dispose() => Settings.settingsFilename = null;

    static string File => Path.Combine(PathHelper.GetPersistentDataPath(), Settings.settingsFilename!);

    [Fact]
    public void Choices_are_there_again_after_a_start()
    {
        Settings settings = new() { AllowCheatMode = true };
        settings.SetSoundVolume(0);
        settings.SetGameSpeed(1.45f);
        settings.GraphicsQuality = GraphicsQuality.Plain;
        settings.SetRegisteredForNotifications(false);
        settings.SetFeatureToggle(FeatureToggle.ShowFps, true);
        settings.SetFeatureToggle(FeatureToggle.UnequipItems, true);
        settings.SetFeatureToggle(FeatureToggle.UnequipItems, false);

        Settings again = new() { AllowCheatMode = true };
        Assert.Equal((0, BattleSpeed.Faster, GraphicsQuality.Plain, false), (again.GetSoundVolume(), again.GetGameSpeed(), again.GraphicsQuality, again.ShowsNotices));
        Assert.Equal((true, false), (again.IsFeatureToggleEnabled(FeatureToggle.ShowFps), again.IsFeatureToggleEnabled(FeatureToggle.UnequipItems)));
        Assert.False(new Settings().IsFeatureToggleEnabled(FeatureToggle.ShowFps));
    }

    [Theory]
    [InlineData("{\"featuresToggles\":{\"GoneLongAgo\":true},\"silentMode\":true}", true)]
    [InlineData("no JSON", false)]
    public void Old_and_damaged_files_do_no_harm(string content, bool isSilent)
    {
        System.IO.File.WriteAllText(File, content);
        Settings settings = new() { AllowCheatMode = true };
        Assert.Equal(isSilent, settings.IsSilentModeEnabled());
        settings.SetScreenShake(0.5f);
        Assert.DoesNotContain("GoneLongAgo", System.IO.File.ReadAllText(File), StringComparison.Ordinal);
    }
}

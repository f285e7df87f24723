/*
 * Checks the log settings: which categories are on by default, when a change is stored and told,
 * and which messages the file filter drops. LogSettings works on the LogSettingsData it is given
 * and calls the save action after its change event, so one list of calls shows both the number and
 * the order.
 */
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

public class LogSettingsTests
{
    [Fact]
    public void CategoriesStartFromTheDefaultListAndEachChangeIsSavedOnce()
    {
        var data = new LogSettingsData();
        var calls = new List<string>();
        var settings = new LogSettings(data, () => calls.Add("saved"));
        settings.onSetLogEnabledForCategory += (category, enabled) => calls.Add($"{category} {enabled}");
        settings.onSetShouldLogToDisk += enabled => calls.Add($"disk {enabled}");

        Assert.False(settings.ShouldLogForCategory(CommonLogCategory.Tracking));
        Assert.True(settings.ShouldLogForCategory(LogCategory.WebSocket));
        // Tracking is off already, so this changes nothing and the data keeps its null list, which
        // stands for the defaults.
        settings.SetLogEnabledForCategory(CommonLogCategory.Tracking, false);
        Assert.Null(data.ignoreLogCategories);

        settings.SetLogEnabledForCategory(CommonLogCategory.Tracking, true);
        settings.SetLogEnabledForCategory(CommonLogCategory.Tracking, true);
        settings.SetLogEnabledForCategory("WebSocket", false);
        settings.SetShouldLogToDisk(true);
        settings.SetShouldLogToDisk(false);
        // The first real change writes the default list out without Tracking; TrackingEvent
        // remains from it and WebSocket is added.
        Assert.Equal(["TrackingEvent", "WebSocket"], data.ignoreLogCategories);
        // Repeated values leave no trace: the second Tracking call and switching on the disk log,
        // which is on by default, neither raise an event nor save.
        Assert.Equal(["Tracking True", "saved", "WebSocket False", "saved", "disk False", "saved"], calls);
    }

    [Fact]
    public void OnlyChangedSettingsAreWritten() => Assert.Empty(JObject.Parse(Json.SerializeIgnoreDefaults(new LogSettingsData())));

    [Theory]
    [InlineData(null, false)]
    [InlineData("Font size and style overrides are only supported for dynamic fonts.", false)]
    [InlineData("No mesh data available for mesh tree", false)]
    [InlineData("The model has no vertex colors.", false)]
    [InlineData("Hero: Animator has not been initialized.", true)]
    public void NoisyEngineMessagesStayOutOfTheFile(string? message, bool written) =>
        Assert.Equal(written, LogToFileMessageFilter.ShouldLogMessageToFile(message));
}

/*
 * Checks which loading screen counts at a given moment, and that each one has a look.
 */
namespace KalnClient.Tests;

public class LoadingScreenSwitchTests
{
    /// <summary>
    /// A start must lie strictly in the past: at 1000 "first" doesn't count yet. At 3001 all three
    /// have begun, and "last" wins by its place in the list, though "earlier" starts later.
    /// </summary>
    [Theory, InlineData(0, LoadingScreenSwitch.Primary), InlineData(1000, LoadingScreenSwitch.Primary), InlineData(1001, "first"), InlineData(3001, "last")]
    public void TheLastWhoseTimeHasPassedCounts(long now, string id) => Assert.Equal(
        id, LoadingScreenSwitch.Find([new("first", 1000), new("earlier", 3000), new("last", 2500)], DateTime.UnixEpoch.AddMilliseconds(now)));

    [Fact]
    public void EachHasALook() =>
        Assert.DoesNotContain(LoadingScreenSwitch.All, it => it.LoadingScreenId != LoadingScreenSwitch.Primary && Art.SeasonLook.Of(it.LoadingScreenId) == null);
}

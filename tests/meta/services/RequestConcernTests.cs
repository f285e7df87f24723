/*
 * Checks two request concerns whose value has to be filled in before Get reads it: the location id
 * of a purchase and the power of the player.
 */
namespace KalnMeta.Tests;

public class RequestConcernTests
{
    [Fact]
    public void APurchaseTellsTheNumberOfItsPlaceOnce()
    {
        // Updating twice must leave the 7 in place and log nothing.
        TestLog log = new();
        IProductProgression products = Fake<IProductProgression>.New().On("GetOfferSeenLocationIdValueFromDisplayLocation", arguments => arguments[0] is "shop" ? 7 : 0).Object;
        TrackPurchaseLocationConcern concern = new("shop", LoggerErrorReporter.Instance(log));
        concern.UpdateData(products);
        concern.UpdateData(products);
        Assert.Equal(7, concern.LocationId.Get());

        // A number given directly is kept; a lookup in the fake would have given 0.
        concern = new(3, LoggerErrorReporter.Instance(log));
        concern.UpdateData(products);
        Assert.Equal(3, concern.LocationId.Get());
        Assert.Empty(log.Lines);
    }

    [Fact]
    public void ThePowerIsReadAfterTheChange()
    {
        // Without filling at once, Get still returns the default 0 but logs a warning; the filled
        // concern logs none.
        TestLog log = new();
        IPlayerProgression player = Fake<IPlayerProgression>.New().On("GetCurrentPowerScore", _ => 120).Object;
        Assert.Equal(120, new SendPlayerPowerConcern(LoggerErrorReporter.Instance(log), player, fillAtOnce: true).TotalPlayerPower.Get());
        Assert.Equal(0, new SendPlayerPowerConcern(LoggerErrorReporter.Instance(log), player, fillAtOnce: false).TotalPlayerPower.Get());
        Assert.Equal(["Warning Value was never written: Int32"], log.Lines);
    }
}

namespace KalnMeta;

/// <summary>Adds the player's power after a change to the request that reports the change.</summary>
public sealed class SendPlayerPowerConcern(IReadWriteOnceErrorReporter? reporter)
{
    public readonly IPlayerProgression? PlayerProgression;
    public readonly ReadWriteOnce<int> TotalPlayerPower = new(reporter);

    public SendPlayerPowerConcern(IReadWriteOnceErrorReporter? reporter, IPlayerProgression playerProgression, bool fillAtOnce) : this(reporter)
    {
        PlayerProgression = playerProgression;
        if (fillAtOnce) SetFromPlayerProgression();
    }

    public void SetFromPlayerProgression() => TotalPlayerPower.Set(PlayerProgression!.GetCurrentPowerScore());
}

/// <summary>Adds the place of a purchase to its request.</summary>
public sealed class TrackPurchaseLocationConcern(IReadWriteOnceErrorReporter? reporter)
{
    /// <summary>The screen or widget that showed the offer.</summary>
    public readonly ReadWriteOnce<string> DisplayLocation = new(reporter);
    public readonly ReadWriteOnce<int> LocationId = new(reporter);
    public readonly ReadWriteOnce<OfferSeenLocationType> LocationType = new(reporter);

    public TrackPurchaseLocationConcern(string displayLocation, IReadWriteOnceErrorReporter? reporter) : this(reporter) => DisplayLocation.Set(displayLocation);
    public TrackPurchaseLocationConcern(int offerSeenLocationId, IReadWriteOnceErrorReporter? reporter) : this(reporter) => LocationId.Set(offerSeenLocationId);

    /// <summary>Finds the number of the display location, unless it is already known.</summary>
    public void UpdateData(IProductProgression productProgression)
    {
        if (!DisplayLocation.HasData() || LocationId.HasData()) return;
        LocationId.Set(productProgression.GetOfferSeenLocationIdValueFromDisplayLocation(DisplayLocation.Get()));
    }
}

using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An account that is made for tests of a certain day.</summary>
public sealed class TestUser
{
    public int Year, Month, Day;

    /// <summary>The segments that the account gets, by their groups.</summary>
    public Dictionary<string, string?> Segments = [];

    /// <summary>The line that is written about the account; "{userId}" stands for its id.</summary>
    public string OutputText = "";

    /// <summary>Returns an account for each day of December until the 24th. On two of these days the offers depend on a segment.</summary>
    public static IEnumerable<TestUser> AdventCalendar() => Calendar(new(2024, 12, 1), 24, day => day is 4 or 21 ? ($"group_advent_2024_day_{day}", $"lock_advent_2024_day_{day}_02") : null);

    /// <summary>Returns an account for each day of two weeks from the 25th on.</summary>
    public static IEnumerable<TestUser> HolidayCalendar() => Calendar(new(2024, 12, 25), 15, day => day is >= 4 and <= 7 ? ($"group_holidays_2024_day_{day}", $"lock_holidays_2024_day_{day}") : null);

    private static IEnumerable<TestUser> Calendar(DateTime begin, int days, Func<int, (string Group, string Lock)?> getLock)
    {
        for (var day = 1; day <= days; day++)
        {
            var date = begin.AddDays(day - 1);
            if (getLock(day) is not var (group, ownLock)) yield return Create($"DAY {day}: {{userId}}", []);
            else
            {
                yield return Create($"DAY {day}_1: {{userId}}", new() { [group] = null });
                yield return Create($"DAY {day}_2: {{userId}}", new() { [group] = ownLock });
            }

            TestUser Create(string output, Dictionary<string, string?> segments) => new() { Year = date.Year, Month = date.Month, Day = date.Day, Segments = segments, OutputText = output };
        }
    }
}

/// <summary>
/// Makes accounts on the server for tests of certain days, one after the other. In each, the last battle of every campaign is next, and all offers are there. The player continues with the last account.
/// </summary>
public sealed class TestUserUtils(LocalPlayer player)
{
    private const string UserId = "{userId}";
    private const int MostAttempts = 5, MostLooks = 200;
    private const float SecondsBetweenLooks = 0.2f;
    private static readonly TimeSpan _morning = TimeSpan.FromHours(5), _untilNoon = TimeSpan.FromHours(6);
    private static readonly int[] _looksBeforeAskingAgain = [20, 100];

    private bool _fullSyncDone;
    private string? _made;

    private UserProgression All => player.Progression;

    public IEnumerator CreateTestUsers(IReadOnlyList<TestUser> users, string outputFileName)
    {
        List<string> lines = [];
        File.WriteAllLines(outputFileName, lines);
        foreach (var user in users)
        {
            _made = null;
            for (var attempt = 0; attempt < MostAttempts && _made == null; attempt++) yield return CreateTestUser(user);
            lines.Add(user.OutputText.Replace(UserId, _made ?? "error"));
            // The lines are written after each account, so that they are not lost if the next one fails.
            File.WriteAllLines(outputFileName, lines);
        }
    }

    private IEnumerator CreateTestUser(TestUser user)
    {
        QMLogger.LogDebug("DBG: CREATE NEW USER");
        player.CreateNewUser();
        All.DebugProgression.ClearTimeTravel();
        yield return DoFullSync();
        foreach (var (group, assigned) in user.Segments) All.DebugProgression.AssignSegmentGroup(group, assigned);
        All.termsOfServiceProgression.AcceptTermsOfService(TermsOfServiceType.RegularTermsOfService);
        All.LiveEventsProgression.FetchAllLiveEvents();
        foreach (var type in (CampaignType[])[CampaignType.Standard, CampaignType.Mirror])
            foreach (var campaign in All.campaignProgressions.GetCampaigns(type)?.Values ?? [])
                foreach (var _ in player.FastForward(type, campaign.CampaignId, Math.Min(campaign.FIRST_LOCKED_LEVEL_FOR_PLAYERS, campaign.GetNumberOfLocations()))) yield return null;
        player.ClaimSummons();
        yield return DoFullSync();
        yield return UnlockAllOffers();
        // Some offers appear only after others, or later in the day.
        var day = new DateTime(user.Year, user.Month, user.Day, 0, 0, 0, DateTimeKind.Local).ToUniversalTime();
        yield return GoTo(day + _morning);
        yield return UnlockAllOffers();
        yield return GoTo(day + _morning + _untilNoon);
        yield return UnlockAllOffers();
        for (var look = 1; look <= MostLooks; look++)
        {
            if (All.productsProgression.GetVisibleDynamicProducts().GetProducts().Count > 0)
            {
                _made = player.Services.GetUserId();
                yield break;
            }
            if (_looksBeforeAskingAgain.Contains(look)) AskForProducts();
            yield return new WaitSeconds(SecondsBetweenLooks, realTime: true);
        }
    }

    private IEnumerator GoTo(DateTime at)
    {
        player.TravelTo(at);
        All.DebugProgression.FreezeTime();
        AskForProducts();
        return DoFullSync();
    }

    private void AskForProducts()
    {
        foreach (var merchant in player.Data.products.merchants?.Keys.ToArray() ?? []) All.productsProgression.ForceUpdateMerchantProducts(merchant);
        All.LiveEventsProgression.FetchAllLiveEvents();
    }

    private IEnumerator UnlockAllOffers()
    {
        foreach (var offer in All.productsProgression.GetVisibleDynamicProducts().GetProducts().OfType<OfferProduct>())
            All.productsProgression.UnlockOffer(offer.offerProductId, new("test", null));
        return DoFullSync();
    }

    /// <summary>Waits until the server has received everything and sent the player's state. There is no time limit: if the server does not answer, the page has to be left.</summary>
    private IEnumerator DoFullSync()
    {
        QMLogger.LogDebug("DBG: AWAIT FULL SYNC");
        var services = player.Services;
        while (!services.IsConnected()) yield return null;
        _fullSyncDone = false;
        GlobalEvents.onGameStateSynced += OnGameStateSynced;
        services.SyncGameState();
        while (!_fullSyncDone || services.GetSyncStatus() != SyncStatus.Ok || services.GetGameEventQueueSize() > 0) yield return null;
        GlobalEvents.onGameStateSynced -= OnGameStateSynced;
        QMLogger.LogDebug("DBG: FULL SYNC DONE");
    }

    private void OnGameStateSynced() => _fullSyncDone = true;
}

/*
 * Tests the parts of the progression that deal with the account: terms of service, transfer code,
 * state refresh, push token, funnel steps and referral. Each test builds its subject on fakes that
 * record calls, and often keeps the callback handed to the server, so that it decides when an
 * answer comes and whether it is a failure. Time stands still at _now until a test moves it,
 * because the fake clock reads that field at every call.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>What concerns the account rather than the game.</summary>
public class AccountTests
{
    private DateTime _now = new(2024, 5, 10, 0, 0, 0, DateTimeKind.Utc);
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<ITimeSource> _time = Fake<ITimeSource>.New();
    private readonly UserProgressionData _data = new();

    public AccountTests()
    {
        _time.On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        _time.On(nameof(ITimeSource.CurrentClientTimeUtc), _ => _now);
    }

    /// <summary>
    /// Names the calls in the order they were made, so its count tells how often the server was
    /// asked.
    /// </summary>
    private List<string> Sent => _events.Calls.ConvertAll(call => call.Operation);

    /// <summary>
    /// Version 3 is required. The Korean terms apply only where both country and language are
    /// Korean; a Korean phone in the US, or an English one in Korea, falls under the regular terms.
    /// </summary>
    [Theory]
    [InlineData("US", "ko-KR", 2, true, false)]
    [InlineData("US", "en-US", 3, false, false)]
    [InlineData("KR", "en-US", 0, true, false)]
    [InlineData("KR", "ko-KR", 2, false, true)]
    public void TermsDependOnThePlace(string country, string locale, int accepted, bool needsRegular, bool needsKorean)
    {
        _data.qmTerms.SetHighestAcceptedTermsOfService(TermsOfServiceType.RegularTermsOfService, accepted);
        var device = Fake<IDeviceData>.New().On(nameof(IDeviceData.GetLocale), _ => locale).On(nameof(IDeviceData.GetTwoLetterCountryCode), _ => country);
        TermsOfServiceProgression terms = new(
            _data.qmTerms, new() { highestRequiredTermsOfService = 3 }, _events.Object, Placeholder.Of<IUserProgressionSave>(), new TestLog(), device.Object,
            Placeholder.Of<IFeatureUnlockerSettings>());
        Assert.Equal(
            (needsRegular, needsKorean),
            (terms.NeedsToAcceptTermsOfService(TermsOfServiceType.RegularTermsOfService), terms.NeedsToAcceptTermsOfService(TermsOfServiceType.KoreanTermsOfService)));
        // Accepting stores the highest required version, 3, whatever was accepted before, and that
        // number is what the server gets.
        terms.AcceptTermsOfService(TermsOfServiceType.RegularTermsOfService);
        Assert.False(terms.NeedsToAcceptTermsOfService(TermsOfServiceType.RegularTermsOfService));
        Assert.Equal(3, _events.Calls.Single().Arguments[1]);
    }

    [Fact]
    public void TheTransferCodeIsAskedForUntilItComes()
    {
        // Holds the callbacks unanswered, one for each request that reached the server.
        List<EventCallback<GetTransferCodeResponseDto>> answers = [];
        var server = Fake<IPlayerEventService>.New().On(nameof(IPlayerEventService.GetTransferCode), arguments =>
        {
            answers.Add((EventCallback<GetTransferCodeResponseDto>)arguments[0]!);
            return null;
        });
        // The scheduler never runs anything by itself; the test calls this to let the waiting time
        // pass.
        Action? retry = null;
        var scheduler = Fake<ITimeScheduler>.New().On(nameof(ITimeScheduler.ScheduleCallbackRelative), arguments =>
        {
            retry = (Action)arguments[1]!;
            return null;
        });
        TransferCodeProgression code = new(_data, server.Object, scheduler.Object);
        List<string?> results = [];
        code.RequestTransferCode(error => results.Add(error?.errorCode));
        // The first request is still open, so this one fails at once and does not reach the
        // server.
        code.RequestTransferCode(error => results.Add(error?.errorCode));
        Assert.Equal(["Failed"], results);
        // A failed answer does not reach the caller: results stays as it was, and another attempt
        // is scheduled instead.
        answers[0](null, new() { errorCode = "offline" });
        retry!();
        // The second attempt brings the code, and the caller of the first request hears of
        // success, which is a null error.
        answers[1](new() { code = "abcdefgh" }, null);
        code.RequestTransferCode(error => results.Add(error?.errorCode));
        Assert.Equal(["Failed", null, null], results);
        // The third request was met from the code already there, so the server was asked twice,
        // not three times. Eight letters are shown in groups of three, two and three.
        Assert.Equal((2, "abc-de-fgh"), (answers.Count, code.GetFormattedTransferCode()));
    }

    /// <summary>A server in trouble is not asked again in every frame.</summary>
    [Fact]
    public void AFreshStateIsAskedForWhenItIsTime()
    {
        EventCallback<RefreshStateResponseDto>? answer = null;
        _events.On(nameof(IGameEventService.RefreshState), arguments =>
        {
            answer = (EventCallback<RefreshStateResponseDto>)arguments[0]!;
            return null;
        });
        // The refresh is due from the start, yet nothing may be sent before
        // PostSyncFromPlayerState has been called.
        _data.refreshState.SetNextStateRefreshTime(_now);
        RefreshStateProgression refresh = new(_events.Object, _data.refreshState, _time.Object);
        refresh.Update();
        Assert.Empty(Sent);
        refresh.PostSyncFromPlayerState();
        refresh.Update();
        // While a request is open, a further update sends none.
        refresh.Update();
        Assert.Single(Sent);
        // After a failure the time is still due, but the next attempt has to wait; five seconds
        // later it goes out.
        answer!(null, new());
        refresh.Update();
        Assert.Single(Sent);
        _now += TimeSpan.FromSeconds(5);
        refresh.Update();
        Assert.Equal(2, Sent.Count);
        // The variable now holds the callback of the second request. Its answer sets the next
        // refresh an hour ahead, so 59 minutes later nothing is sent.
        answer(new() { nextRefreshTime = (_now + TimeSpan.FromHours(1)).ToMillisSince1970Long() }, null);
        _now += TimeSpan.FromMinutes(59);
        refresh.Update();
        Assert.Equal(2, Sent.Count);
    }

    [Fact]
    public void ThePushTokenCountsAsSentOnlyWhenItArrived()
    {
        EventCallback? answer = null;
        _events.On(nameof(IGameEventService.UpdatePushToken), arguments =>
        {
            answer = (EventCallback)arguments[1]!;
            return null;
        });
        PushMessagingTokenData token = new();
        token.Init(_ => { }, () => _now);
        PushNotificationProgression push = new(token, _events.Object, Placeholder.Of<ITracking>(), Placeholder.Of<IFeatureUnlocker>());
        // There is no token yet. Of the three tries up to the answer, one reaches the server: this
        // one has nothing to send, and the last finds a request open.
        push.TryUpdatePushToken();
        Assert.True(token.SetToken("t"));
        push.TryUpdatePushToken();
        push.TryUpdatePushToken();
        // An error came back, so the token still counts as not sent and is tried again a minute
        // later.
        answer!(new());
        Assert.Equal((1, true), (Sent.Count, token.ShouldSync()));
        _now += TimeSpan.FromMinutes(1);
        push.TryUpdatePushToken();
        answer(null);
        Assert.Equal((2, false), (Sent.Count, token.ShouldSync()));
        // A token that arrived is due again after 31 days. After 46 days without a new one it is
        // dropped, and then there is nothing to send.
        _now += TimeSpan.FromDays(31);
        Assert.True(token.ShouldSync());
        _now += TimeSpan.FromDays(15);
        Assert.Equal((false, null), (token.ShouldSync(), token.GetToken()));
    }

    [Fact]
    public void FunnelStepsAreToldInOrder()
    {
        var campaign = Fake<ICampaignProgression>.New().On(nameof(ICampaignProgression.GetLastLocationIndexReached), _ => 5);
        UserFunnelProgression funnel = new(
            _data.userFunnel, Placeholder.Of<ITracking>(), _events.Object, Placeholder.Of<IUserProgressionSave>(), campaign.Object, _time.Object);
        // The number before the underscore gives the order: 1_b comes after 2_a and is left out,
        // as are the repeated 2_a and the names without a number.
        foreach (string? step in new[] { "2_a", "1_b", "2_a", "3_c", "", null, "nameless" }) funnel.AddFunnelStep(step, CampaignType.Standard);
        // With a location given, the step is held against the last one reached, which is 5: 4 is
        // not told, 5 is.
        funnel.AddFunnelStep("4_d", 4, CampaignType.Standard);
        funnel.AddFunnelStep("5_e", 5, CampaignType.Standard);
        Assert.Equal(["2_a", "3_c", "5_e"], _events.Calls.Select(call => call.Arguments[0]));
    }

    /// <summary>
    /// Hyphens, spaces and capitals do not count: "own cod-es" is compared as "owncodes". What
    /// remains must have eight characters.
    /// </summary>
    [Theory]
    [InlineData("ABC-de-fgh", ReferralCodeStatus.Ok)]
    [InlineData("abcdefg", ReferralCodeStatus.TooShort)]
    [InlineData("abcdefghi", ReferralCodeStatus.TooLong)]
    [InlineData("own cod-es", ReferralCodeStatus.Own)]
    public void AReferrerCanBeNamedOnce(string code, ReferralCodeStatus status)
    {
        _data.referral.ReferralCode = "owncodes";
        _events.On(nameof(IGameEventService.RegisterInstallReferrer), arguments =>
        {
            ((EventCallback<RegisterInstallReferrerResponseDto>)arguments[1]!)(new() { referralDTO = new() { referringPlayer = new() { userId = "friend" } } }, null);
            return null;
        });
        ReferralProgression referral = new(
            _data.referral, new() { player = new() }, Placeholder.Of<IUserProgressionSave>(), _events.Object, new TestLog(), Placeholder.Of<IGameServices>(),
            Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedReferral), _ => true).Object, Placeholder.Of<ILootProgression>());
        Assert.Equal(status, referral.IsValidCode(code));
        Assert.Equal(ReferralSubmitAllowed.No_VellId, referral.IsAllowedToRegister(Platform.DESKTOP));
        List<string?> referrers = [];
        referral.RegisterInstallReferrer(code, Platform.EDITOR, (_, player) => referrers.Add(player?.UserId));
        referral.RegisterInstallReferrer(code, Platform.EDITOR, (_, player) => referrers.Add(player?.UserId));
        bool hasRightLength = status is ReferralCodeStatus.Ok or ReferralCodeStatus.Own;
        // The callback is called both times. Only the first call with a code of the right length
        // names the friend; the second gives null, as do both calls when the length is wrong.
        Assert.Equal([hasRightLength ? "friend" : null, null], referrers);
    }
}

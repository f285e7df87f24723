/*
 * Lets a member ask the guild for pieces of an upgrade and lets the others donate them. Requests
 * and donations are applied locally first, then sent, and taken back in the callback when the
 * server reports an error. OnDonateToGiftRequestEvent adds single donations as they are announced,
 * while ApplyGiftRequests replaces the whole list with the one from a guild state.
 * GetNewGuildDonationsToMe compares the donations' times with _lastSessionsLastDonationTimestamp
 * to find the gifts that the player must still be told about.
 */
using KalnCore;

namespace KalnMeta;

// Members give each other upgrades, piece by piece
public sealed partial class GuildProgression
{
    private IGuildGiftingDonationReceivedListener? _guildGiftingDonationReceivedListener;
    /// <summary>The time of the last gift when the program started or the player joined. Later gifts are told to the player.</summary>
    private long _lastSessionsLastDonationTimestamp;
    /// <summary>The player's last request after it has ended: he may still have to be told who gave something.</summary>
    private GiftingRequest? _formerWish;

    /// <summary>
    /// This is also the length of the cooldown between two requests of the player.
    /// </summary>
    private TimeSpan RequestTimeout => TimeSpan.FromHours(_globalValues.guildGiftingRequestTimeoutInH);

    public void SetGuildGiftingDonationReceivedListener(IGuildGiftingDonationReceivedListener? listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set gift donation listener");
        _guildGiftingDonationReceivedListener = listener;
    }

    /// <summary>
    /// Positive while the player has to wait, zero or negative afterwards. With a timeout of 8
    /// hours, a last request at 10:00 and a server time of 15:00, 3 hours remain.
    /// </summary>
    public TimeSpan RemainingGiftingRequestCooldown() =>
        _guildProgressionData.LastGiftingRequestTime + RequestTimeout - _timeSource.GetServerTimeUtcAsDateTime();

    public void SetRemainingGiftingRequestCooldown(TimeSpan remainingTime)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set remaining gifting request cooldown: {0}", remainingTime);
        // The inverse of RemainingGiftingRequestCooldown. For 2 remaining hours of an 8 hour
        // timeout the stored time lies 6 hours back, and passing RequestTimeout itself stores the
        // current time. Nothing is saved here, so the caller has to do it.
        _guildProgressionData.LastGiftingRequestTime = _timeSource.GetServerTimeUtcAsDateTime() + remainingTime - RequestTimeout;
    }

    /// <summary>
    /// The first obstacle found is the one reported, so the order of the checks decides what the
    /// player is told. NotOnline means that everything else is in order.
    /// </summary>
    public CanAskGuildForUpgrade CanAskGuildForUpgrade(IUpgradeModel upgrade, bool hasReachedXpLevel)
    {
        if (!_featureUnlocker.HasUnlockedGuilds()) return KalnMeta.CanAskGuildForUpgrade.GuildsNotUnlocked;
        if (!IsInGuild()) return KalnMeta.CanAskGuildForUpgrade.NotInGuild;
        if (upgrade.GetRarity() is UpgradeRarity.Epic or UpgradeRarity.Legendary) return KalnMeta.CanAskGuildForUpgrade.UpgradeTooRare;
        if (!hasReachedXpLevel) return KalnMeta.CanAskGuildForUpgrade.NotReachedXpLevel;
        if (RemainingGiftingRequestCooldown() > TimeSpan.Zero) return KalnMeta.CanAskGuildForUpgrade.CooldownNotOver;
        return _gameEventService.IsOnline() ? KalnMeta.CanAskGuildForUpgrade.Yes : KalnMeta.CanAskGuildForUpgrade.NotOnline;
    }

    /// <summary>
    /// The callback gets null once the request exists locally, which doesn't mean that the server
    /// has agreed. A server error calls it again, so it has to cope with two calls.
    /// </summary>
    public void CreateGiftRequest(RewardType type, string giftId, Action<Error?>? callback)
    {
        if (RemainingGiftingRequestCooldown() > TimeSpan.Zero)
        {
            callback?.Invoke(NewError("REMAINING_COOLDOWN", "Cooldown is not over"));
            return;
        }
        if (!IsInGuild())
        {
            callback?.Invoke(NewError("NOT_IN_GUILD", "Not in guild"));
            return;
        }
        if (type != RewardType.Upgrade)
        {
            callback?.Invoke(NewError("NO_UPGRADE", $"Only upgrades can be requested: {type}"));
            return;
        }
        string rarity = $"{_upgradeProgression.GetRarityOf(giftId)}";
        // Comparing with true covers a missing table as well as a missing rarity.
        if (_globalValues.guildsGiftRequestAmount?.TryGetValue(rarity, out int amount) != true)
        {
            callback?.Invoke(NewError("MISSING_RARITY", $"No amount configured for rarity: {rarity}"));
            return;
        }

        _logger.AddBreadcrumb(LogTopic.Guild, "Create gift request: {0}, type: {1}", giftId, type);
        // The id is made here, so the local request, its chat message and the server's request
        // share it, and the error branch can find them again.
        string requestId = IdGenerator.GenerateId();
        SetRemainingGiftingRequestCooldown(RequestTimeout);
        State?.AddGiftingRequest(RewardType.Upgrade, giftId, amount, 0, requestId, GetUserId() ?? "", Now, []);
        // The message is kept for the error branch, which has to remove it. The request must have
        // been added before, since nothing but its id is passed.
        GuildGiftingRequestChatMessage? message = GenerateAndConsumeGiftingMessage(requestId);
        _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: true);
        Save();
        // This has to come before the call, so that its starting point lies before the server's
        // answer.
        IEnumerable<QuestChangeDto> toldMeanwhile = _guildQuestProgression.GetChangesFromNowOn();
        _gameEventService.GuildCreateGiftRequest(requestId, "upgrade", giftId, amount, (response, error) =>
        {
            if (error == null)
            {
                if (response != null) UpdateGuildState(response, applyGuildQuests: true, toldMeanwhile);
                return;
            }
            // The message, the seen mark and the request are taken back before the callback learns
            // of the error.
            if (message != null) BroadcastToRemoveGiftingMessage(message);
            _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: false);
            State?.RemoveGiftingRequest(requestId);
            Save();
            callback?.Invoke(error);
        });
        callback?.Invoke(null);
    }

    private GiftingRequest? GetGiftingRequest(string? requestId) => State?.GetGiftingRequest(requestId);

    /// <summary>The donor's reward for one piece.</summary>
    private int GetGuildGiftingRequestDonationResourceReward(string requestId) => GetGiftingRequest(requestId) is { } request
        ? _globalValues.guildsGiftRequestDonationReward?.GetValueOrDefault($"{_upgradeProgression.GetRarityOf(request.Reward.id!)}", 1) ?? 1 : 0;

    public void DonateToGiftRequest(string requestId, Action<Error?, int, ResourceType>? callback)
    {
        ResourceType resource = _globalValues.guildsGiftRequestDonationRewardResourceType;
        // The reward is 1 for a rarity without a configured value and 0 for an unknown request.
        int reward = GetGuildGiftingRequestDonationResourceReward(requestId);
        // When this is null nothing has changed locally, so there is nothing to take back and the
        // server isn't asked.
        if (DonateToGiftRequestLocally(requestId, 1, reward, resource) is not { } revert)
        {
            callback?.Invoke(NewError("NOT_ENOUGH_RESOURCES", "NOT_ENOUGH_RESOURCES"), 0, resource);
            return;
        }
        _logger.AddBreadcrumb(LogTopic.Guild, "Donate guild gift");
        // Success is reported at once. If the server refuses, the callback runs again with the
        // error and a reward of 0.
        callback?.Invoke(null, reward, resource);
        _gameEventService.GuildDonateToGiftRequest(requestId, _questEvents.ClaimQuestChanges(), (response, error) =>
        {
            if (error == null)
            {
                if (response != null) UpdateGuildState(response, applyGuildQuests: false);
                return;
            }
            revert();
            // The request must have changed on the server, so the guild's state is fetched again.
            RefreshGuildState(null);
            callback?.Invoke(error, 0, resource);
        });
    }

    /// <returns>Takes the gift back, even when the request is gone by then. Null when the player lacks the upgrades.</returns>
    private Action? DonateToGiftRequestLocally(string requestId, int amount, int reward, ResourceType resource)
    {
        // An unknown request, or one without an upgrade id, also ends here, before anything has
        // changed.
        if (GetGiftingRequest(requestId)?.Reward.id is not { } upgradeId || _upgradeProgression.GetAmount(upgradeId) < amount) return null;
        _upgradeProgression.RemoveUpgradeLocally(upgradeId, amount);
        // The amount before is needed to know what was really added. With 995 held, a cap of 1000
        // and a reward of 20, gained is 5; taking back 20 would cost the player 15 of his own.
        int before = _resourceProgression.GetResourceAmount(resource);
        _resourceProgression.AddResourceLocally(resource, reward, ignoreResourceCap: false);
        // The player gets less when he is near the most that he can have.
        int gained = _resourceProgression.GetResourceAmount(resource) - before;
        _questEventHandler.GuildDonatedToGiftRequest(reward);
        UpdateGiftingRequestReceivedAmount(requestId, amount);
        return () =>
        {
            if (gained > 0) _resourceProgression.ReduceResourceLocally(resource, gained);
            _upgradeProgression.AddUpgradeLocally(upgradeId, amount);
            // The quests were told the full reward, whatever the cap left of it, so the full
            // reward is taken off again.
            _questEventHandler.GuildDonatedToGiftRequest(-reward);
            UpdateGiftingRequestReceivedAmount(requestId, -amount);
            Save();
        };
    }

    /// <summary>
    /// Serves the player's own donation, its undoing with a negative change, and the donations of
    /// others. If the request is gone or refuses the change, the chat and the seen marks stay as
    /// they are.
    /// </summary>
    private void UpdateGiftingRequestReceivedAmount(string requestId, int change)
    {
        if (GetGiftingRequest(requestId) is not { } request || !request.UpdateReceivedAmount(change)) return;
        GenerateAndConsumeGiftingMessage(requestId);
        if (!request.Fulfilled()) return;
        _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: true);
        Save();
    }

    private void OnDonateToGiftRequestEvent(EventDto channelEvent)
    {
        if (GetGiftingRequest(channelEvent.requestId) is not { Reward.id: { } upgradeId } request) return;
        // This is checked before the count goes up at the end, so the piece that completes a
        // request is still credited. A repeated event leaves the method altogether and isn't
        // counted again either.
        if (request.Recipient == GetMyGuildMember()?.UserId && !request.Fulfilled())
        {
            // After a reconnection events may come again. What they brought was saved together with their time.
            if (channelEvent.timestamp <= _guildProgressionData.LastSessionsLastDonationTimestamp) return;
            // A donor without an id is missing from the list, but his piece is still credited.
            if (channelEvent.sourceUser?.userId is { } donor) request.Donations.Add(new(donor, channelEvent.timestamp));
            _upgradeProgression.AddUpgradeLocally(upgradeId, 1);
            // This must follow the upgrade, because the Save inside is what stores both. The guard
            // above has already made sure that the time passes the check there.
            SetThisSessionsLastDonationTimestamp(channelEvent.timestamp);
            _guildGiftingDonationReceivedListener?.HandleGuildGiftingDonationReceived(upgradeId, 1, channelEvent.sourceUser?.displayName);
        }
        // The player's own gifts were counted when he made them.
        if (!IsMe(channelEvent.sourceUser?.userId)) UpdateGiftingRequestReceivedAmount(request.Id, 1);
    }

    private void ApplyGiftRequests(GuildState state, List<GiftingRequestDto>? requests)
    {
        // A copy is needed, because the list itself is cleared next and the requests that have
        // gone are looked up in the copy later.
        List<GiftingRequest> former = [.. state.GiftingRequests];
        state.GiftingRequests.Clear();
        foreach (GiftingRequestDto request in requests ?? [])
        {
            // An incomplete request is skipped, and if the player's guild had it before, it counts
            // as gone below.
            if (request is not { id: { } id, reward: { id: { } upgradeId } reward }) continue;
            state.AddGiftingRequest(
                reward.GetRewardType(), upgradeId, reward.amount, request.receivedAmount, id, request.recipient ?? "", request.createdAt,
                request.donations?.ConvertAll(donation => new GiftingRequestDonation(donation.userId ?? "", donation.donatedAt)) ?? []);
        }
        // The state of another guild, which the player only looks at, must not change what he has seen in his own.
        if (!state.IsMyGuild) return;
        // The player's last request that the new list lacks becomes the former one. If there is
        // none, the earlier former request is kept.
        _formerWish = former.FindLast(request => request.Recipient == GetUserId() && state.GetGiftingRequest(request.Id) == null) ?? _formerWish;
        // Messages about requests that no longer exist are removed from the chat.
        foreach (GiftingRequest gone in former.Where(request => state.GetGiftingRequest(request.Id) == null)) BroadcastToRemoveGiftingMessage(GenerateGiftingMessage(gone));
        // Without a list the requests are gone from the state, but the seen marks are neither set
        // nor cleared.
        if (requests == null) return;
        string? userId = GetUserId();
        bool changed = false;
        foreach (GiftingRequest request in state.GiftingRequests)
        {
            // The player's own requests and the complete ones are marked. Another member's request
            // stays unmarked at 3 of 5 pieces and is marked at 5 of 5.
            if (request.ReceivedAmount != request.Reward.amount && (userId == null || request.Recipient != userId)) continue;
            _guildProgressionData.MarkGiftingRequestAsSeen(request.Id, seen: true);
            changed = true;
        }
        // The call must stay on the left of the operator: with changed first, a true value would
        // skip the clearing.
        if (_guildProgressionData.ClearSeenGiftingRequests(state.GiftingRequests.ConvertAll(request => request.Id)) || changed) Save();
    }

    private void UpdateThisSessionsLastDonationTimestamp(GuildState state, string myUserId)
    {
        foreach (GiftingRequest request in state.GetGiftingRequestsFrom(myUserId))
        {
            // The last entry is taken for the latest donation, so the list has to be in order of
            // time.
            if (request.Donations.Count > 0) SetThisSessionsLastDonationTimestamp(request.Donations[^1].donatedAt);
        }
    }

    private void SetThisSessionsLastDonationTimestamp(long timestamp)
    {
        if (timestamp <= _guildProgressionData.LastSessionsLastDonationTimestamp) return;
        _guildProgressionData.ThisSessionsLastDonationTimestamp = timestamp;
        Save();
    }

    /// <summary>
    /// Null without a guild, without a user id or without a request to report on. A request without
    /// new donations still gives a result, with a count of 0.
    /// </summary>
    public NewGuildDonationsToMe? GetNewGuildDonationsToMe()
    {
        if (State is not { } guild || GetUserId() is not { } userId) return null;
        // After a new request the player may still have to be told who answered the last one.
        List<GiftingRequest> wishes = guild.GetGiftingRequestsFrom(userId);
        // A current request with news comes first, then the former one with news, then the last
        // current one even without news.
        if ((wishes.FindLast(HasNews) ?? (_formerWish is { } former && HasNews(former) ? former : wishes.LastOrDefault())) is not { } request) return null;
        List<GiftingRequestDonation> donations = request.DonationsSince(_lastSessionsLastDonationTimestamp);
        // Donors who have left the guild are missing from the dictionary but are part of the
        // total. Two gifts from A, one from B and one from a former member give A 2, B 1 and a
        // total of 4.
        return new(
            _upgradeProgression.GetUpgrade(request.Reward.id!),
            donations.Select(donation => guild.GetGuildMember(donation.userId)).OfType<GuildMember>().CountBy(member => member).ToDictionary(), donations.Count);

        bool HasNews(GiftingRequest wish) => wish.DonationsSince(_lastSessionsLastDonationTimestamp).Count > 0;
    }
}

using KalnCore;

namespace KalnMeta;

// Members give each other upgrades, piece by piece
public sealed partial class GuildProgression
{
    private IGuildGiftingDonationReceivedListener? _guildGiftingDonationReceivedListener;
    /// <summary>As it was when the program started or the player joined, so that all that came since can be told.</summary>
    private long _lastSessionsLastDonationTimestamp;
    /// <summary>The player's last wish, once it is over: who has granted it may still have to be told.</summary>
    private GiftingRequest? _formerWish;

    private TimeSpan RequestTimeout => TimeSpan.FromHours(_globalValues.guildGiftingRequestTimeoutInH);

    public void SetGuildGiftingDonationReceivedListener(IGuildGiftingDonationReceivedListener? listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set gift donation listener");
        _guildGiftingDonationReceivedListener = listener;
    }

    public TimeSpan RemainingGiftingRequestCooldown() =>
        _guildProgressionData.LastGiftingRequestTime + RequestTimeout - _timeSource.GetServerTimeUtcAsDateTime();

    public void SetRemainingGiftingRequestCooldown(TimeSpan remainingTime)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set remaining gifting request cooldown: {0}", remainingTime);
        _guildProgressionData.LastGiftingRequestTime = _timeSource.GetServerTimeUtcAsDateTime() + remainingTime - RequestTimeout;
    }

    public CanAskGuildForUpgrade CanAskGuildForUpgrade(IUpgradeModel upgrade, bool hasReachedXpLevel)
    {
        if (!_featureUnlocker.HasUnlockedGuilds()) return KalnMeta.CanAskGuildForUpgrade.GuildsNotUnlocked;
        if (!IsInGuild()) return KalnMeta.CanAskGuildForUpgrade.NotInGuild;
        if (upgrade.GetRarity() is UpgradeRarity.Epic or UpgradeRarity.Legendary) return KalnMeta.CanAskGuildForUpgrade.UpgradeTooRare;
        if (!hasReachedXpLevel) return KalnMeta.CanAskGuildForUpgrade.NotReachedXpLevel;
        if (RemainingGiftingRequestCooldown() > TimeSpan.Zero) return KalnMeta.CanAskGuildForUpgrade.CooldownNotOver;
        return _gameEventService.IsOnline() ? KalnMeta.CanAskGuildForUpgrade.Yes : KalnMeta.CanAskGuildForUpgrade.NotOnline;
    }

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
        if (_globalValues.guildsGiftRequestAmount?.TryGetValue(rarity, out int amount) != true)
        {
            callback?.Invoke(NewError("MISSING_RARITY", $"No amount configured for rarity: {rarity}"));
            return;
        }

        _logger.AddBreadcrumb(LogTopic.Guild, "Create gift request: {0}, type: {1}", giftId, type);
        string requestId = IdGenerator.GenerateId();
        SetRemainingGiftingRequestCooldown(RequestTimeout);
        State?.AddGiftingRequest(RewardType.Upgrade, giftId, amount, 0, requestId, GetUserId() ?? "", Now, []);
        GuildGiftingRequestChatMessage? message = GenerateAndConsumeGiftingMessage(requestId);
        _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: true);
        Save();
        IEnumerable<QuestChangeDto> toldMeanwhile = _guildQuestProgression.GetChangesFromNowOn();
        _gameEventService.GuildCreateGiftRequest(requestId, "upgrade", giftId, amount, (response, error) =>
        {
            if (error == null)
            {
                if (response != null) UpdateGuildState(response, applyGuildQuests: true, toldMeanwhile);
                return;
            }
            if (message != null) BroadcastToRemoveGiftingMessage(message);
            _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: false);
            State?.RemoveGiftingRequest(requestId);
            Save();
            callback?.Invoke(error);
        });
        callback?.Invoke(null);
    }

    private GiftingRequest? GetGiftingRequest(string? requestId) => State?.GetGiftingRequest(requestId);

    /// <summary>For one piece.</summary>
    private int GetGuildGiftingRequestDonationResourceReward(string requestId) => GetGiftingRequest(requestId) is { } request
        ? _globalValues.guildsGiftRequestDonationReward?.GetValueOrDefault($"{_upgradeProgression.GetRarityOf(request.Reward.id!)}", 1) ?? 1 : 0;

    public void DonateToGiftRequest(string requestId, Action<Error?, int, ResourceType>? callback)
    {
        ResourceType resource = _globalValues.guildsGiftRequestDonationRewardResourceType;
        int reward = GetGuildGiftingRequestDonationResourceReward(requestId);
        if (DonateToGiftRequestLocally(requestId, 1, reward, resource) is not { } revert)
        {
            callback?.Invoke(NewError("NOT_ENOUGH_RESOURCES", "NOT_ENOUGH_RESOURCES"), 0, resource);
            return;
        }
        _logger.AddBreadcrumb(LogTopic.Guild, "Donate guild gift");
        callback?.Invoke(null, reward, resource);
        _gameEventService.GuildDonateToGiftRequest(requestId, _questEvents.ClaimQuestChanges(), (response, error) =>
        {
            if (error == null)
            {
                if (response != null) UpdateGuildState(response, applyGuildQuests: false);
                return;
            }
            revert();
            // What is known of the request is out of date.
            RefreshGuildState(null);
            callback?.Invoke(error, 0, resource);
        });
    }

    /// <returns>Takes it back, even when the request is gone by then. None when the player does not have the pieces.</returns>
    private Action? DonateToGiftRequestLocally(string requestId, int amount, int reward, ResourceType resource)
    {
        if (GetGiftingRequest(requestId)?.Reward.id is not { } upgradeId || _upgradeProgression.GetAmount(upgradeId) < amount) return null;
        _upgradeProgression.RemoveUpgradeLocally(upgradeId, amount);
        int before = _resourceProgression.GetResourceAmount(resource);
        _resourceProgression.AddResourceLocally(resource, reward, ignoreResourceCap: false);
        // Who is near the most that can be had gets less.
        int gained = _resourceProgression.GetResourceAmount(resource) - before;
        _questEventHandler.GuildDonatedToGiftRequest(reward);
        UpdateGiftingRequestReceivedAmount(requestId, amount);
        return () =>
        {
            if (gained > 0) _resourceProgression.ReduceResourceLocally(resource, gained);
            _upgradeProgression.AddUpgradeLocally(upgradeId, amount);
            _questEventHandler.GuildDonatedToGiftRequest(-reward);
            UpdateGiftingRequestReceivedAmount(requestId, -amount);
            Save();
        };
    }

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
        if (request.Recipient == GetMyGuildMember()?.UserId && !request.Fulfilled())
        {
            // The line may tell it again, and what it brought is saved together with its time.
            if (channelEvent.timestamp <= _guildProgressionData.LastSessionsLastDonationTimestamp) return;
            if (channelEvent.sourceUser?.userId is { } donor) request.Donations.Add(new(donor, channelEvent.timestamp));
            _upgradeProgression.AddUpgradeLocally(upgradeId, 1);
            SetThisSessionsLastDonationTimestamp(channelEvent.timestamp);
            _guildGiftingDonationReceivedListener?.HandleGuildGiftingDonationReceived(upgradeId, 1, channelEvent.sourceUser?.displayName);
        }
        // The player's own gifts were counted when they were made.
        if (!IsMe(channelEvent.sourceUser?.userId)) UpdateGiftingRequestReceivedAmount(request.Id, 1);
    }

    private void ApplyGiftRequests(GuildState state, List<GiftingRequestDto>? requests)
    {
        List<GiftingRequest> former = [.. state.GiftingRequests];
        state.GiftingRequests.Clear();
        foreach (GiftingRequestDto request in requests ?? [])
        {
            if (request is not { id: { } id, reward: { id: { } upgradeId } reward }) continue;
            state.AddGiftingRequest(
                reward.GetRewardType(), upgradeId, reward.amount, request.receivedAmount, id, request.recipient ?? "", request.createdAt,
                request.donations?.ConvertAll(donation => new GiftingRequestDonation(donation.userId ?? "", donation.donatedAt)) ?? []);
        }
        // Looking at another guild is no reason to forget what was seen in the own one.
        if (!state.IsMyGuild) return;
        _formerWish = former.FindLast(request => request.Recipient == GetUserId() && state.GetGiftingRequest(request.Id) == null) ?? _formerWish;
        // The chat would go on asking for what nobody can give any more.
        foreach (GiftingRequest gone in former.Where(request => state.GetGiftingRequest(request.Id) == null)) BroadcastToRemoveGiftingMessage(GenerateGiftingMessage(gone));
        if (requests == null) return;
        string? userId = GetUserId();
        bool changed = false;
        foreach (GiftingRequest request in state.GiftingRequests)
        {
            if (request.ReceivedAmount != request.Reward.amount && (userId == null || request.Recipient != userId)) continue;
            _guildProgressionData.MarkGiftingRequestAsSeen(request.Id, seen: true);
            changed = true;
        }
        if (_guildProgressionData.ClearSeenGiftingRequests(state.GiftingRequests.ConvertAll(request => request.Id)) || changed) Save();
    }

    private void UpdateThisSessionsLastDonationTimestamp(GuildState state, string myUserId)
    {
        foreach (GiftingRequest request in state.GetGiftingRequestsFrom(myUserId))
        {
            if (request.Donations.Count > 0) SetThisSessionsLastDonationTimestamp(request.Donations[^1].donatedAt);
        }
    }

    private void SetThisSessionsLastDonationTimestamp(long timestamp)
    {
        if (timestamp <= _guildProgressionData.LastSessionsLastDonationTimestamp) return;
        _guildProgressionData.ThisSessionsLastDonationTimestamp = timestamp;
        Save();
    }

    public NewGuildDonationsToMe? GetNewGuildDonationsToMe()
    {
        if (State is not { } guild || GetUserId() is not { } userId) return null;
        // Whoever has a new wish already may not have heard yet who granted the last one.
        List<GiftingRequest> wishes = guild.GetGiftingRequestsFrom(userId);
        if ((wishes.FindLast(HasNews) ?? (_formerWish is { } former && HasNews(former) ? former : wishes.LastOrDefault())) is not { } request) return null;
        List<GiftingRequestDonation> donations = request.DonationsSince(_lastSessionsLastDonationTimestamp);
        return new(
            _upgradeProgression.GetUpgrade(request.Reward.id!),
            donations.Select(donation => guild.GetGuildMember(donation.userId)).OfType<GuildMember>().CountBy(member => member).ToDictionary(), donations.Count);

        bool HasNews(GiftingRequest wish) => wish.DonationsSince(_lastSessionsLastDonationTimestamp).Count > 0;
    }
}

/*
 * Handles gifts, quests, community rewards and levels of the guild. Claims go to the progression
 * first, and what they return decides between a reward sequence, coins flying to their counter and
 * a short message; the guild's page is then refreshed if visible. Two views of levels are built
 * from the same level configuration, sharing Describe for the gains: a list of the levels and a
 * celebration of a reached one. Level-ups are claimed one at a time, each when its turn to be
 * shown comes.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Gifts between members, and the guild's quests and levels
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Names the place in the shop. The jump to the shop tab, the check for visible products and
    /// the look-up of product names all use it and have to agree.
    /// </summary>
    internal const string GuildOffers = "guildOffers";

    /// <summary>The guild's page; null when it is not visible.</summary>
    private KalnGuilds? GuildPage => Navigation.GetIfVisible(ScreenType.Guilds) as KalnGuilds;

    public void CreateGuildGiftRequest(RewardType type, string giftId, Action<Error?>? callback)
    {
        // Tells the first answer from a later one, because the progression may call back twice:
        // first when the request is taken or refused here, then when the server refuses it. The
        // caller's callback runs for the first answer only.
        var isTold = false;
        Guild.CreateGiftRequest(type, giftId, error =>
        {
            if (isTold)
            {
                // The server has refused a request that the chat has shown already. The popup for it is closed by now.
                if (error != null) ShowGuildError("CreateGuildGiftRequest error", error, "UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Refused");
                return;
            }
            isTold = true;
            // This early error is only logged; the callback passes it to the caller.
            if (error != null) LogGuildError("CreateGuildGiftRequest error", error);
            else
            {
                // The request appears in the chat as the newest message.
                ToGuildTab(false, GuildScreenTabType.Chat, null, null);
                // Comes after the change of tab because GuildPage is null while the page is not
                // visible.
                GuildPage?.ShowNewestMessage();
            }
            callback?.Invoke(error);
        });
    }

    /// <summary>
    /// The callback can run a second time, with an error and no trigger, if the server refuses
    /// after a success was reported. Unlike in CreateGuildGiftRequest, the caller has to cope with
    /// that.
    /// </summary>
    public void DonateToGuildGiftRequest(string requestId, Action<Error?, ManualResourceAnimationTrigger?>? callback)
    {
        // The resource is added during this call, so that the counter has to be held back from here on.
        Guild.DonateToGiftRequest(requestId, (error, amount, resource) =>
        {
            // The error may come after the thanks, when another member has given the last piece meanwhile.
            if (error != null)
                ShowGuildError("DonateToGiftRequest error", error, error.errorCode == GuildProgression.GIFT_ERROR_FULFILLED ? "UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_IsFulfilled" : AnswerErrorTerm);
            // A resource without a counter of its own falls back to the guild coins.
            var counter = Reward.ForResource(resource, amount).GetResourceBarContentType() ?? ResourceBarContentType.GuildCredits;
            // The trigger lets the caller start the counter's animation. It is queued only for a
            // success with a positive amount; otherwise the caller gets null.
            callback?.Invoke(error, error == null && amount > 0 ? QueueManualAnimationTriggeringOfResourceToBar(counter, amount) : null);
        });
    }

    /// <summary>
    /// The donors' text has one line for each entry of the dictionary and is put together when the
    /// popup asks for it.
    /// </summary>
    public void ShowGuildGiftsReceivedPopup(Dictionary<GuildMember, int> donors, IUpgradeModel upgradeReceived, int amount) => menus.guildGiftsReceived.Get()!.Show(
        label => KalnLocalization.Guilds.GuildGiftsReceivedPopup.UpgradeReceived(label, upgradeReceived.Id, amount),
        () => string.Join('\n', donors.Select(donor => KalnLocalization.Guilds.GuildGiftsReceivedPopup.Donor(donor.Key.NullSafePlayerName(), donor.Value))), upgradeReceived);

    public void SendGuildChatMessage(string message, Action<long?, Error?> onSentCallback) => Guild.SendGuildChatMessage(message, onSentCallback);

    // Quests

    public void ClaimGuildQuest(IGuildQuestModel quest, Transform flyoutSource)
    {
        // The lock is tested first, so a locked premium quest is never claimed. Other quests go to
        // ClaimQuest even if locked, and a null result ends the method without sound or refresh.
        if (quest.GetQuestType() == QuestType.Premium && quest.IsLocked() || menus.Player.guildQuestProgression.ClaimQuest(quest.Id) is not { } loot) return;
        SoundPlayer.Instance?.OnQuestClaim();
        ShowGuildRewards(loot.Rewards, flyoutSource);
        GuildPage?.Refresh();
    }

    public void ShowGuildMissionInfoPopup(IGuildQuestModel guildQuestModel, Action? onTimerFinished) => menus.guildMissionInfo.Get()!.Show(guildQuestModel, onTimerFinished);

    /// <summary>Shows the rewards of a quest. Guild coins alone fly to their counter.</summary>
    /// <returns>False when there are no rewards.</returns>
    private bool ShowGuildRewards(List<LootReward> rewards, Transform source)
    {
        var credits = rewards.Where(it => it.Reward?.IsGuildCreditReward() == true).Sum(it => it.Reward!.Amount);
        // One positive reward other than guild coins sends the whole list, coins included, to the
        // reward sequence. So 50 coins with 100 gold open the sequence, 50 and 30 coins fly as 80,
        // and a list with nothing above zero returns false.
        if (rewards.Exists(it => it.Reward is { Amount: > 0 } reward && !reward.IsGuildCreditReward())) Self.ShowGenericRewardSequence(rewards, rewardsPivot: null);
        else if (credits > 0) ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.GuildCredits, credits, source);
        else return false;
        return true;
    }

    // Gifts that purchases of members have brought to all

    public void ClaimGuildCommunityRewards(Transform source)
    {
        // The claim happens while the argument is evaluated, before anything is shown. The message
        // appears when it has brought no rewards to show.
        if (!ShowGuildRewards(Guild.ClaimGuildInboxItems(), source)) menus.FlyoutManager.ShowGenericMessage(KalnLocalization.Guilds.GuildCommunityRewardsPopup.GuildsRewardsFlyout_ClaimAll, source.SceneObject);
        GuildPage?.Refresh();
    }

    public void ShowGuildCommunityRewardsPopup()
    {
        var popup = menus.GuildCommunityRewardsPopup_.Get()!;
        var info = GetCommunityRewards();
        popup.Show(info, source =>
        {
            ClaimGuildCommunityRewards(source);
            // The information is built anew because claiming changes the claimed marks and the
            // open sum.
            popup.UpdateUI(GetCommunityRewards());
        }, source =>
        {
            if (!info.hasOffersToBuy)
            {
                menus.FlyoutManager.ShowGenericMessage(KalnLocalization.Guilds.GuildCommunityRewardsPopup.GuildsRewardsFlyout_nofavor, source.SceneObject);
                return;
            }
            popup.AnimateHide();
            ToGuildTab(true, GuildScreenTabType.Shop, null, GuildOffers);
        });
    }

    private GuildCommunityRewardsPopup.GuildCommunityRewardsInfo GetCommunityRewards()
    {
        // The day comes from the server's time in UTC, so the mark for today doesn't depend on the
        // device's clock or time zone.
        var today = TimeManager.ServerTimeUtc().Date;
        List<CommunityRewardHeaderWidget.Day> days =
        [
            .. Guild.GetRewardedGuildInboxItemsGroupedByDay().OrderBy(it => it.Key)
                .Select(it => new CommunityRewardHeaderWidget.Day(it.Key, it.Key.Date == today, [.. it.Value.Select(CreateContribution).OrderBy(contribution => contribution.Date)])),
        ];
        // Only unclaimed contributions are added up: 20 claimed, 30 and 50 unclaimed give 80. The
        // days and the contributions within them run from oldest to newest.
        return new(
            days, days.Sum(day => day.Contributions.Where(contribution => !contribution.Claimed).Sum(contribution => contribution.Reward.Amount)),
            menus.Player.productsProgression.GetVisibleProductsInDisplayLocation(GuildOffers).Count > 0);
    }

    private CommunityRewardSponsorWidget.SponsorContribution CreateContribution(IGuildRewardInboxItem item)
    {
        var owner = FindMember(item.ownerId ?? "");
        // An owner who isn't found appears as "-" with the default avatar. Only the first reward
        // is shown; an item without rewards gets zero guild coins, which leaves the sum unchanged.
        // The interval is filled for subscriptions alone.
        return new(
            owner?.NullSafePlayerName() ?? "-", owner?.avatar ?? AvatarData.CreateDefault(), ((ViewsConfig)menus.Player.ViewsConfig).ProductViewsConfig.GetProductNameKey(item.visualId ?? "", GuildOffers) ?? "",
            item.GetConvertedRewards() is [var first, ..] ? first : Reward.ForResource(ResourceType.guildCredits, 0), item.claimed, owner?.IsMe == true,
            item is GuildSubscriptionClaimableInboxItem subscription ? new(subscription.latestScheduleInterval, subscription.intervalCount) : null, item.GetDateTime());
    }

    // Levels

    public void ShowGuildLevelInspectPopup()
    {
        // Without a guild state the first level counts as the current one.
        var current = Guild.GetCurrentGuildState()?.Level.GetValue() ?? 1;
        // Holds the latest values of each improvement type while the levels are walked upwards, so
        // the configuration has to be in ascending order.
        Dictionary<GuildImprovementType, GuildImprovementDto> last = [];
        List<GuildLevelInfoWidget.LevelConfig> levels = [];
        foreach (var (i, level) in (Guild.GetGuildLevelConfigs() ?? []).Index())
        {
            List<GuildImprovementInfoWidget.Improvement> improvements = [];
            foreach (var improvement in level.improvements ?? [])
            {
                var before = last.GetValueOrDefault(improvement.type);
                last[improvement.type] = improvement;
                // Levels list only what changes. With values of 5, 5 and 8 on levels 1 to 3, level
                // 1 shows 5 without a gain, level 2 leaves it out and level 3 shows 8 with a gain
                // of 3.
                if (before != null && (before.guildImprovementValue1, before.guildImprovementValue2) == (improvement.guildImprovementValue1, improvement.guildImprovementValue2)) continue;
                improvements.Add(Describe(improvement, before?.guildImprovementValue1, before?.guildImprovementValue2));
            }
            // The index starts at 0 and levels at 1. With a current level of 3, levels 1 to 3 are
            // marked as reached and 3 also as current.
            levels.Add(new(new(i + 1), i + 1 <= current, i + 1 == current, improvements));
        }
        menus.GuildLevelInspectPopup_.Get()!.Show(new(levels));
    }

    /// <returns>False when no level is left to show. Several levels are shown one after the other.</returns>
    public bool ShowGuildLevelUpSequenceScreenIfNecessary()
    {
        if (!Guild.HasUnclaimedGuildLevelUp()) return false;
        // The first function opens the screen or returns null if there is none to wait for. The
        // second one asks for the next level-up, and this repeats until none is unclaimed.
        Celebrate(() =>
        {
            // Claimed here and not before Celebrate, so a level-up stays unclaimed until it is its
            // turn. In silent mode it is claimed as well, but only a short message appears.
            if (Guild.ClaimGuildLevelUp() is not { } levelUp) return null;
            if (!menus.Player.FeatureUnlocker.IsSilentModeEnabled()) return OpenGuildLevelUp(levelUp);
            menus.FlyoutManager.ShowGenericMessage(label => label.SetRawText("SILENT MODE\nguild level up!"), Vector3.Zero);
            return null;
        }, () => ShowGuildLevelUpSequenceScreenIfNecessary());
        return true;
    }

    /// <summary>
    /// Shows the screen with made-up rewards for level 2. Nothing is claimed and no further
    /// level-up follows.
    /// </summary>
    public void FakeShowGuildLevelUpSequenceScreen() => Celebrate(() => OpenGuildLevelUp(new()
    {
        level = new(2),
        rewards =
        [
            .. new[] { (ResourceType.gold, 2000), (ResourceType.gems, 20), (ResourceType.guildCredits, 200), (ResourceType.summoningToken, 1) }
                .Select(it => new LootReward { Reward = Reward.ForResource(it.Item1, it.Item2) }),
        ],
    }));

    internal GuildLevelUpSequenceScreen OpenGuildLevelUp(GuildLevelUp levelUp)
    {
        var screen = menus.guildLevelUp.Get()!;
        screen.SubscribeOneShotToStartedHiding(_ => menus.Refresh());
        List<GuildImprovementInfoWidget.Improvement> improvements = [];
        // Level 3 is found at index 2. If the configuration is missing or has no such level, the
        // screen still opens, without improvements.
        foreach (var improvement in Guild.GetGuildLevelConfigs()?.ElementAtOrDefault(levelUp.level.GetValue() - 1)?.improvements ?? [])
        {
            var (before1, before2) = Guild.GetLastGuildImprovementValues(new(levelUp.level.GetValue() - 1), improvement.type);
            var described = Describe(improvement, before1, before2);
            // Keeps real gains only. A change of null, for a type without an earlier value, is not
            // greater than 0 and drops out, as does a decrease, while the list of levels shows
            // both.
            if (described.Value1.ChangeToLastLevel > 0 || described.Value2?.ChangeToLastLevel > 0) improvements.Add(described);
        }
        // The counters are queued before the screen is shown. Entries without a reward are left
        // out for them, but the screen gets the full list.
        screen.Show(
            levelUp.level, levelUp.rewards, Self.QueueManualAnimationTriggeringOfAllRewardResources(levelUp.rewards.Select(it => it.Reward).OfType<Reward>()), improvements, levelUp.emblemId,
            levelUp.name);
        return screen;
    }

    /// <summary>
    /// A missing earlier value makes the change null, not the full value: 8 after 5 gives 3, 8
    /// after nothing gives null. ImprovementValue relies on this to choose its initial texts.
    /// Without a second value the whole second part is null.
    /// </summary>
    private static GuildImprovementInfoWidget.Improvement Describe(GuildImprovementDto improvement, int? before1, int? before2) => new(
        improvement.type, new(improvement.guildImprovementValue1, improvement.guildImprovementValue1 - before1),
        improvement.guildImprovementValue2 is { } value2 ? new(value2, value2 - before2) : null);
}

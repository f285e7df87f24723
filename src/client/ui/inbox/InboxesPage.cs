/*
 * Provides named sample inboxes with which the inbox screen can be looked at. Each state builds
 * its letters when it is opened, and Open replaces the contents of the player's inbox with them
 * before going to the inbox tab. The helpers Gift, Info and Written make single letters, and all
 * of them pass through Finish, which gives a letter its id, age and read mark.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed class InboxesPage : MenuPage
{
    public const string Full = "Full", Letter = "Letter", Long = "Long", Empty = "Empty", Kinds = "Kinds", Taken = "Taken";

    public override string Name => "inboxscreen";

    /// <summary>
    /// The first state mixes read and unread letters to show the sorting. Read ones count as about
    /// 597 hours older, so the unread letter of 60 hours comes before the read one of 30 hours,
    /// which counts as 627.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Full, menus => Open(menus, Gift("welcome", 1, "sarmaMarrec", (ResourceType.gold, 25_000), (ResourceType.gems, 120)), Info("portal", 3, "magic"), Gift("secondDay", 9, "gift", (ResourceType.raidTicket, 10)),
            Info("upgrades", 30, "wrench", isRead: true), Gift("halfWay", 60, "skorrOverlord", (ResourceType.gems, 30)), Info("portal", 80, "news", isRead: true), Info("upgrades", 200, "mail", isRead: true))),
        (Letter, menus => Open(menus, Info("portal", 3, "magic"))),
        (Long, menus => Open(menus, Written(1, string.Join(" ", Enumerable.Repeat("All that happened since the snow has gone would fill a book, and this is it.", 30))), Info("portal", 3, "magic"))),
        (Taken, menus =>
        {
            var gift = Gift("welcome", 1, "sarmaMarrec", (ResourceType.gold, 25_000), (ResourceType.gems, 120));
            // Gift has no parameter for this, so it is set afterwards. The letter stays unread,
            // unlike one that was opened in the usual way.
            gift.claimed = true;
            Open(menus, gift, Info("portal", 3, "magic"));
        }),
        (Empty, menus => Open(menus)),
        (Kinds, menus => Open(menus, [.. AllKinds()])),
    ];

    /// <summary>A letter of each kind that players can get.</summary>
    private static IEnumerable<IUserInboxItem> AllKinds()
    {
        // Grows by one per letter, so that the screen, which puts newer letters first, keeps the
        // order of the array.
        var hours = 1;
        const string hero = "sarmaMarrec";
        // One guild name contains a piece of markup, which shows how the screen deals with names
        // that look like tags.
        IUserInboxItem[] items =
        [
            new PromoCodeUserInboxItem { code = "MARCH", rewards = Rewards((ResourceType.gems, 50)) }, new GuildJoinRequestInboxItem { guildName = "Iron <b>Vale", emblemId = "Flag", joinOutcome = JoinOutcome.Accepted },
            new SocialRewardClaimableInboxItem { username = "Ferrin", sender = "Ferrin", title = "For you", body = "From a friend", rewards = Rewards((ResourceType.gold, 100)), playerAvatarDetails = AvatarData.CreateDefault() },
            new PlayerReferralRewardInboxItem { username = "Ferrin", milestoneReached = new(PlayerReferralMilestoneType.CODE_ENTERED), rewards = Rewards((ResourceType.gems, 20)) },
            new PlayerReferralInfoInboxItem { username = "Ferrin", milestoneReached = new(PlayerReferralMilestoneType.CODE_ENTERED) }, new LinearHeroEventEndInfoInboxItem { unitId = hero, amount = 400, maxAmount = 900 },
            new LinearHeroEventBonusOfferInboxItem { unitId = hero, rewards = Rewards((ResourceType.gold, 900)) }, new LegendaryEventEndInfoInboxItem { unitId = hero, points = 300, maxPoints = 800 },
            new LegendaryEventEndConversionInboxItem { unitId = hero, points = 300, maxPoints = 800, legendaryEventCurrency = 40, shards = 12, shardsConversionRewardIndex = 1,
                rewards = Rewards((ResourceType.gold, 400), (ResourceType.gems, 12)) },
            new HreEndConversionInboxItem { unitId = hero, hreCurrency = 40, shards = 12, shardsConversionRewardIndex = 1, rewards = Rewards((ResourceType.gold, 400), (ResourceType.gems, 12)) },
            new HreDailyRewardInboxItem { unitId = hero, rewards = Rewards((ResourceType.gold, 400)) },
            new SeasonalEventEndConversionInboxItem { theme = "summer", points = 20, maxPoints = 80, leftOverPoints = 7, seasonalEventPointsConversionRewardIndex = 0, rewards = Rewards((ResourceType.gold, 400)) },
            new SeasonalEventDailyRewardInboxItem { theme = "summer", title = "High sun", sender = "Season", body = "Today's share", rewards = Rewards((ResourceType.gold, 400)) },
            new HomeScreenEventEndConversionInboxItem { theme = "hunt", leftOverPoints = 12, rewards = Rewards((ResourceType.gems, 12)) },
            new SubscriptionClaimableInboxItem { visualId = "offer_gemsSubscription_001", latestScheduleInterval = 2, intervalCount = 30, rewards = Rewards((ResourceType.gems, 12)) },
            new ElderShopSubscriptionClaimableInboxItem { visualId = "offer_gemsSubscription_001", latestScheduleInterval = 2, intervalCount = 30, rewards = Rewards((ResourceType.elderShopCurrency, 12)) },
            new HreSubscriptionClaimableInboxItem { unitId = hero, visualId = "offer_gemsSubscription_001", latestScheduleInterval = 2, intervalCount = 30, rewards = Rewards((ResourceType.gems, 12)) },
            Info("portal", 1, "magic"), Gift("welcome", 1, hero, (ResourceType.gold, 100)),
        ];
        // Finish runs while the result is enumerated and overwrites what Info and Gift have set:
        // the last of the 19 letters was made as 1 hour old and ends up 19 hours old. Enumerating
        // twice would give new ids and continue the hours, so the caller copies it into an array
        // once.
        return items.Select(item => Finish(item, hours++, isRead: false));
    }

    internal static RewardedInfoUserInboxItem Gift(string text, int hoursAgo, string icon, params (ResourceType, int)[] rewards) =>
        Finish(Text(new RewardedInfoUserInboxItem { rewards = Rewards(rewards) }, text, icon), hoursAgo, isRead: false);

    internal static InfoUserInboxItem Info(string text, int hoursAgo, string icon, bool isRead = false) => Finish(Text(new InfoUserInboxItem(), text, icon), hoursAgo, isRead);
    /// <summary>
    /// Sets the texts themselves instead of keys, so a body of any length can be tried without an
    /// entry in the localization.
    /// </summary>
    private static InfoUserInboxItem Written(int hoursAgo, string body) => Finish(new InfoUserInboxItem { sender = "Marrec", title = "A long letter", body = body }, hoursAgo, isRead: false);

    /// <summary>
    /// Derives the keys from one word: "welcome" gives "Letters/welcome_title" and
    /// "Letters/welcome_body". A new word needs both entries. The item is changed in place and
    /// returned with its own type, so calls can be nested.
    /// </summary>
    private static T Text<T>(T item, string text, string icon) where T : ATextInboxItem
    {
        (item.icon, item.senderKey, item.titleKey, item.bodyKey) = (icon, "Letters/sender_quartermaster", $"Letters/{text}_title", $"Letters/{text}_body");
        return item;
    }

    /// <summary>
    /// The name of the resource serves as the id, so gold with 25,000 becomes a reward with the id
    /// "gold" and that amount.
    /// </summary>
    private static List<RewardDto> Rewards(params (ResourceType Type, int Amount)[] rewards) =>
        [.. rewards.Select(it => new RewardDto { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = $"{it.Type}", amount = it.Amount })];

    /// <summary>
    /// A fresh id per letter matters twice: the inbox adds only items it does not have yet, and the
    /// screen remembers places and open letters by id. An age of 3 hours puts createdAt 10,800,000
    /// milliseconds before the current server time.
    /// </summary>
    private static T Finish<T>(T item, int hoursAgo, bool isRead) where T : IUserInboxItem
    {
        (item.id, item.read, item.createdAt) = (new(Guid.NewGuid().ToString()), isRead, TimeManager.ServerTimeUtc().AddHours(-hoursAgo).ToMillisSince1970Long());
        return item;
    }

    private void Open(MenuSystems menus, params IUserInboxItem[] items)
    {
        Grow(battles: 16);
        // Removes the letters of the state opened before, which would otherwise mix with the new
        // ones. Without any items the inbox stays empty, which is what the state Empty needs.
        menus.Player.InboxProgression.GetInboxItems().Clear();
        foreach (var item in items) menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(item);
        // Comes last, so that the screen finds the finished inbox when it opens.
        menus.viewCommandExecutor.ToInboxTab(true);
    }
}

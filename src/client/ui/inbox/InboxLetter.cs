/*
 * Turns the items of the inbox into letters with sender, title, body and look, and draws their
 * icons. Of picks the case for the type of an item and builds the record, with local functions for
 * the kinds that depend on a unit's faction. The texts are actions that run later, when a label is
 * passed to them, so that parameters can be set on that label first. ShowIcon then chooses between
 * emblem, faction, picture, unit and icon by the properties that Of has filled in.
 */
using System.Collections.Concurrent;
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The texts and the picture of an item in the inbox.</summary>
/// <param name="Icon">The name of an icon, a unit whose face is shown, or any other name from which an icon is derived.</param>
internal sealed record InboxLetter(string Icon, Action<Localize> Sender, Action<Localize> Title, Action<Localize> Body)
{
    /// <summary>
    /// Names of icons for items that bring none of their own. Payout is a term instead: it is
    /// compared with the key of a body and also written as one.
    /// </summary>
    private const string Referral = "people", PromoCode = "gift", LinearHeroEvent = "star", LegendaryEvent = "crown", HeroRelease = "star", Delivery = "cart", Payout = "LiveEvents/payout_body";

    /// <summary>
    /// Holds the types that were already reported, so that a list that is built again and again
    /// does not fill the log.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, bool> _unknown = new();
    /// <summary>
    /// The tint that dims pictures and faces of units in a quiet letter. Icons and faction emblems
    /// are dimmed in other ways.
    /// </summary>
    private static readonly Color _quiet = new(0.55f, 0.58f, 0.7f);

    /// <summary>The picture of the player who has sent the letter; null for other senders.</summary>
    public AvatarData? Avatar { get; init; }

    /// <summary>The emblem of the guild that has sent the letter; null for other senders.</summary>
    public string? Emblem { get; init; }

    /// <summary>The faction of the event that the letter is about, whose emblem and colours it has; null for none.</summary>
    public string? Faction { get; init; }

    /// <summary>The season that the letter is about; null for none.</summary>
    public SeasonLook? Season { get; init; }

    /// <summary>A picture that replaces the icon; null for none.</summary>
    public Sprite? Picture { get; init; }

    /// <summary>Resources that were left from an event, and those into which they were converted.</summary>
    public IReadOnlyList<(Reward LeftOver, Reward Into)> Conversions { get; init; } = [];

    /// <returns>Null for an item that is no letter.</returns>
    public static InboxLetter? Of(IUserInboxItem item, UserProgression player)
    {
        // The first case that fits wins. A kind that derives from ATextInboxItem therefore needs
        // its case above that one if it is to have a look of its own.
        switch (item)
        {
            case PromoCodeUserInboxItem it:
                return new(
                    string.IsNullOrEmpty(it.icon) ? PromoCode : it.icon, label => KalnLocalization.PromoCode.InboxSender(label, it), label => KalnLocalization.PromoCode.InboxTitle(label, it),
                    label => KalnLocalization.PromoCode.InboxBody(label, it));
            case SeasonalEventDailyRewardInboxItem it:
                // OfText wraps sender, title and body alike, so the season's parameters are set on
                // each label before its term is written.
                var payout = OfText(it, text => label =>
                {
                    SeasonalEventEventLocalizationParameterManager.SetParametersManually(label, it.theme);
                    text(label);
                }, SignOfSeason(it.theme)) with { Season = SeasonLook.Of(it.theme) };
                // The body is replaced only if it is the general payout text and the position is
                // known. Any other body from the server stays.
                return it is { position: { } place, bodyKey: Payout } ? payout with { Body = TellPlace(place) } : payout;
            // The name is set as a parameter before the text is written, so that a term can
            // contain it. An empty avatar id counts as no avatar, and the letter then keeps its
            // icon.
            case SocialRewardClaimableInboxItem it: return OfText(it, text => label =>
            {
                label.SetParameter("PLAYER_NAME", PlayerText.Of(it.username));
                text(label);
            }, Referral) with { Avatar = string.IsNullOrEmpty(it.playerAvatarDetails.AvatarId) ? null : it.playerAvatarDetails };
            case ATextInboxItem it: return OfText(it, text => text, "mail");
            case GuildJoinRequestInboxItem it:
                var guild = it.guildName;
                // The "guild" icon is seen only without an emblem, as ShowIcon hides the image
                // otherwise.
                return new(
                    "guild", label => KalnLocalization.Ui.Inbox_Sender_GuildRequest(label, guild), label => KalnLocalization.Ui.Inbox_Title_GuildRequest(label, guild, it.joinOutcome),
                    label => KalnLocalization.Ui.Inbox_Body_GuildRequest(label, guild, it.joinOutcome)) { Emblem = it.emblemId };
            case PlayerReferralRewardInboxItem it: return OfReferral(it.username, it.milestoneReached);
            case PlayerReferralInfoInboxItem it: return OfReferral(it.username, it.milestoneReached);
            case LinearHeroEventEndInfoInboxItem it:
                // The id of the unit serves as the icon, from which ShowIcon finds the face.
                // Without a unit the star takes its place.
                return new(
                    it.unitId ?? LinearHeroEvent, KalnLocalization.LinearHeroEvent.Inbox_End_Sender, label => KalnLocalization.LinearHeroEvent.Inbox_End_Headline(label, it.unitId ?? ""),
                    label => KalnLocalization.LinearHeroEvent.Inbox_End_Body(label, it.unitId ?? "", it.amount, it.maxAmount));
            case LinearHeroEventBonusOfferInboxItem it:
                return new(
                    it.unitId ?? LinearHeroEvent, KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_Sender, KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_Title,
                    label => KalnLocalization.LinearHeroEvent.Inbox_BonusOffer_Body(label, it.unitId ?? ""));
            case LegendaryEventEndInfoInboxItem it: return OfLegend(it.unitId, (label, faction) => KalnLocalization.LegendaryEvent.Inbox_End_Body(label, faction, it.points, it.maxPoints));
            case LegendaryEventEndConversionInboxItem it:
                // The end letter's sender and title are kept; just the body differs, and the
                // conversions are added.
                return OfLegend(it.unitId, (label, faction) => KalnLocalization.LegendaryEvent.Inbox_ConversionEnd_Body(label, faction, it.points, it.maxPoints)) with
                {
                    Conversions = Convert(
                        (Reward.ForResource(ResourceType.legendaryEventCurrency, it.legendaryEventCurrency), it.LegendaryEventCurrencyConversionReward),
                        (Reward.ForResource(ResourceType.legendaryEventShards, it.shards), it.ShardsCurrencyConversionReward)),
                };
            case HreEndConversionInboxItem it:
                return OfRelease(it.unitId) with
                {
                    Conversions = Convert(
                        (Reward.ForResource(ResourceType.hreCurrency, it.hreCurrency), it.HreCurrencyConversionReward),
                        (Reward.ForResource(ResourceType.hreShards, it.shards), it.ShardsCurrencyConversionReward)),
                };
            case HreDailyRewardInboxItem it:
                // OfRelease gives a letter without texts when the faction is unknown. Title and
                // body are set here all the same, so that only the sender stays empty.
                return OfRelease(it.unitId) with { Title = label => label.Show("LiveEvents/payout_title"), Body = TellPlace(it.position) };
            case SeasonalEventEndConversionInboxItem it:
                // The texts need a theme that is not null, so a missing one becomes an empty
                // string.
                var theme = it.theme ?? "";
                return new(
                    SignOfSeason(theme), label => KalnLocalization.SeasonalEventLoca.Inbox_End_Sender(label, theme), label => KalnLocalization.SeasonalEventLoca.Inbox_End_Headline(label, theme),
                    label => KalnLocalization.SeasonalEventLoca.Inbox_ConversionEnd_Body(label, theme, it.points, it.maxPoints))
                {
                    Season = SeasonLook.Of(theme),
                    Conversions = Convert(
                        (it.resourceId is { } currency ? Reward.ForResource(currency, it.seasonalEventCurrency) : null, it.SeasonalEventCurrencyConversionReward),
                        (Reward.ForXp(Reward.SeasonalEventXpId, it.leftOverPoints, new(theme)), it.SeasonalEvenPointsConversionReward)),
                };
            case HomeScreenEventEndConversionInboxItem it:
                var home = it.theme ?? "";
                // Only the first converted reward is paired with the left-over points. If there is
                // none, Convert drops the pair and the letter shows no conversion.
                return new(
                    "mail", label => KalnLocalization.HomeScreenEvents.Inbox_HomeScreenEvent_EndConversion_Sender(label, home),
                    label => KalnLocalization.HomeScreenEvents.Inbox_HomeScreenEvent_EndConversion_Title(label, home),
                    label => KalnLocalization.HomeScreenEvents.Inbox_HomeScreenEvent_EndConversion_Body(label, home))
                {
                    Picture = HomeScreenEventWidget.GetPicture(home), Conversions = Convert((Reward.ForTieredRewardPoints(home, it.leftOverPoints), it.GetConvertedRewards().FirstOrDefault())),
                };
            case SubscriptionClaimableInboxItem it: return OfSubscription(it);
            default:
                // TryAdd is true just for the first item of a type, so each unknown type is logged
                // once while the program runs.
                if (_unknown.TryAdd(item.GetType(), true)) KalnViewLogger.Log($"No GetPrefabForInboxItem-entry for inboxItem type {item.GetType().Name}", LogTopic.Inbox, LogLevel.Error);
                return null;
        }

        // Gives an empty string, not null, for a missing unit, an unknown one and one without a
        // faction. The callers below test for that one value.
        string FactionOf(string? unitId) => string.IsNullOrEmpty(unitId) ? "" : player.UnitProgression.GetPropertiesForUnit(unitId)?.FactionId ?? "";

        InboxLetter OfLegend(string? unitId, Action<Localize, string> body)
        {
            var faction = FactionOf(unitId);
            // Without a faction the sender stays empty, but title and body are still written. The
            // empty Faction counts as none in ShowIcon, so the icon of the unit or the crown is
            // used.
            return new(
                unitId ?? LegendaryEvent, faction == "" ? Write(null, null) : label => KalnLocalization.LegendaryEvent.Inbox_End_Sender(label, faction), label => KalnLocalization.LegendaryEvent.Inbox_End_Headline(label, faction),
                label => body(label, faction)) { Faction = faction };
        }

        InboxLetter OfRelease(string? unitId)
        {
            var faction = FactionOf(unitId);
            // All three texts name the faction, so without one none of them is written.
            if (faction == "") return Unnamed(HeroRelease);
            return new(
                unitId ?? HeroRelease, label => KalnLocalization.HeroReleaseScreenLoca.Inbox_HeroReleaseEvent_Sender(label, faction),
                label => KalnLocalization.HeroReleaseScreenLoca.Inbox_HeroReleaseEvent_EndConversion_Title(label, faction),
                label => KalnLocalization.HeroReleaseScreenLoca.Inbox_HeroReleaseEvent_EndConversion_Body(label, faction)) { Faction = faction };
        }

        InboxLetter OfSubscription(SubscriptionClaimableInboxItem it)
        {
            // The visual id is a parameter of all the subscription texts. Without it just the cart
            // and the content remain.
            if (it.visualId is not { Length: > 0 } visual) return Unnamed(Delivery);
            InboxLetter letter = new(
                Delivery, label => KalnLocalization.Subscription.Inbox_Sender(label, visual), label => KalnLocalization.Subscription.Inbox_Title(label, visual, it.CurrentDay, it.MaxDay),
                label => KalnLocalization.Subscription.Inbox_Body(label, visual));
            // The letter is complete for a common subscription. One for a hero release goes on,
            // but falls back to this letter if its faction is unknown.
            if (it is not HreSubscriptionClaimableInboxItem { unitId: var unitId }) return letter;
            var faction = FactionOf(unitId);
            if (faction == "") return letter;
            return letter with
            {
                Icon = unitId ?? Delivery, Faction = faction, Sender = label => KalnLocalization.Subscription.Hre_Inbox_Sender(label, faction),
                Title = label =>
                {
                    // The parameters must be on the label before the title is written. The title
                    // comes from the first letter, which "with" copies and does not change, so
                    // this call does not run into itself.
                    HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, faction);
                    letter.Title(label);
                },
                Body = label => KalnLocalization.Subscription.Hre_Inbox_Body(label, visual, faction),
            };
        }
    }

    /// <summary>A letter without texts, for items of unknown kinds: only their content is shown.</summary>
    private static InboxLetter Unnamed(string icon) => new(icon, Write(null, null), Write(null, null), Write(null, null));

    /// <summary>
    /// Positions count from 0 and the text from 1: position 0 is written as place 1. Without a
    /// position the general payout text is written.
    /// </summary>
    private static Action<Localize> TellPlace(int? position) => label =>
    {
        if (position is { } place) label.Show("LiveEvents/payout_body_place", ("PLACE", place + 1));
        else label.Show(Payout);
    };

    /// <summary>
    /// A theme that has no look, or no theme at all, gets the sun.
    /// </summary>
    private static string SignOfSeason(string? theme) => SeasonLook.Of(theme)?.Sign ?? "sun";

    /// <summary>
    /// "with" receives the action that writes a text and returns the one that the letter keeps,
    /// which lets a caller set parameters first. An icon sent with the item goes before the given
    /// one.
    /// </summary>
    private static InboxLetter OfText(ITextInboxItem it, Func<Action<Localize>, Action<Localize>> with, string icon) =>
        new(string.IsNullOrEmpty(it.icon) ? icon : it.icon, with(Write(it.senderKey, it.sender)), with(Write(it.titleKey, it.title)), with(Write(it.bodyKey, it.body)));

    /// <summary>Writes the term, or the server's text when there is no term.</summary>
    private static Action<Localize> Write(string? key, string? text) => string.IsNullOrEmpty(key) ? label => label.SetRawText(text ?? "") : label => label.Show(key);

    /// <summary>
    /// The title names both the milestone and the other player, the body just the milestone. A
    /// milestone without a string value is written as an empty text.
    /// </summary>
    private static InboxLetter OfReferral(string? username, PlayerReferralMilestoneType milestone) => new(
        Referral, KalnLocalization.PlayerReferral.Inbox_Sender, label => KalnLocalization.PlayerReferral.Inbox_Milestone_Title(label, milestone.GetStringValue() ?? "", username),
        label => KalnLocalization.PlayerReferral.Inbox_Milestone_Body(label, milestone.GetStringValue() ?? ""));

    /// <summary>Leaves out resources of which there were none and those that the server has not converted.</summary>
    private static List<(Reward, Reward)> Convert(params ReadOnlySpan<(Reward? LeftOver, Reward? Into)> parts)
    {
        // For example, 30 left-over coins with a reward and 0 shards with a reward give one entry.
        // The order of the parts is kept.
        List<(Reward, Reward)> conversions = [];
        foreach (var (leftOver, into) in parts)
            if (leftOver is { Amount: > 0 } && into != null) conversions.Add((leftOver, into));
        return conversions;
    }

    /// <summary>
    /// A claimed reward trades its green dot for a checkmark, so the two are not seen together.
    /// </summary>
    public static RewardWidget.Options LookOfRewards(bool isClaimed) =>
        new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.AlwaysShowAmount, ShowCheckmark = isClaimed, HideGreenDot = isClaimed, AllowRedDot = true };

    /// <summary>Makes the coloured edge of a letter, which lies between the cut corners and behind everything else.</summary>
    public static Image Edge(EngineObject letter, float height)
    {
        // The edge is stretched to the height of the letter, so it must not keep its aspect, and
        // taps go through it to what lies below.
        var edge = Parts.Picture(Sprite.White, letter, Align.UpperLeft, 8, -24, 6, height);
        // Siblings are drawn in order, so the first one lies behind the rest.
        edge.Transform.SiblingIndex = 0;
        (edge.KeepAspect, edge.RaycastTarget) = (false, false);
        // Without this, a layout group on the letter would treat the edge as one more element and
        // move it.
        edge.GetOrAddComponent<LayoutElement>().Ignore = true;
        return edge;
    }

    /// <param name="edge">The edge that shows the colour of the letter's event.</param>
    /// <param name="emblem">The list for the guild's emblem, which lies over the image and replaces it for letters of a guild.</param>
    public void ShowIcon(Image image, Image edge, WidgetList<GuildEmblemWidget> emblem, bool isQuiet)
    {
        // Set in both directions, so that an image that was hidden for a guild's letter appears
        // again for another one.
        image.Enabled = string.IsNullOrEmpty(Emblem);
        if (!image.Enabled) emblem.Add().Stretch().Show(Emblem);
        // A faction or a season gives the edge its colour further down. Other letters have none,
        // and their edge is hidden.
        edge.SceneObject.SetActive(!string.IsNullOrEmpty(Faction) || Season != null);
        if (!string.IsNullOrEmpty(Faction))
        {
            // The faction goes before picture, unit and season: it colours the edge at once,
            // without a transition, and its emblem replaces the icon.
            new UnitFactionColored { Primary = [edge] }.Show(Faction, tween: false);
            (image.Sprite, image.Color) = (KalnVisuals.FactionSprite(Faction), Color.White.WithAlpha(isQuiet ? 0.5f : 1));
            return;
        }
        // A picture keeps its own colours, so a quiet letter tints it instead of using a colour of
        // the theme.
        if (Picture != null)
        {
            (image.Sprite, image.Color) = (Picture, isQuiet ? _quiet : Color.White);
            return;
        }
        // The icon counts as a unit if there is a term for a unit's name with this id. Otherwise
        // it is taken as the name of an icon, and if the theme has none, IconArt derives one from
        // it.
        var isUnit = Terms.Has($"Units/{Icon}_Name");
        image.Sprite = isUnit ? RewardWidget.PictureOf(Icon) : Theme.Icon(Theme.HasIcon(Icon) ? Icon : IconArt.SignOf(Icon));
        // Faces are tinted like pictures. Icons take the season's light colour, at half strength
        // when quiet, and without a season a colour of the theme.
        image.Color = isUnit ? isQuiet ? _quiet : Color.White : Season?.Light.WithAlpha(isQuiet ? 0.5f : 1) ?? Theme.Color(isQuiet ? "muted" : "own+45");
        // Reached only without a faction, whose colours would otherwise be on the edge.
        if (Season != null) edge.Color = Season.Light;
    }
}

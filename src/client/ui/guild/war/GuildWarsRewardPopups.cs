/*
 * Shows what a guild and its player got out of a war or a season. A shared base class decides
 * between the chest, a note for those who did not take part, and neither, and it runs the callback
 * that leads on. Build makes the widgets of a popup, and each Show then returns pooled emblems,
 * writes the reward into the widgets, calls ShowPrize, plays a sound and opens the popup last.
 * Taps and tooltips of the war popup read the stored reward later, so they follow the latest Show.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on the first access and then reused, so Show has to overwrite what an earlier reward
    /// left.
    /// </summary>
    public IMenu<GuildWarsEndOfWarRewardPopup> guildWarsEndOfWarRewardPopup => field ??= Create<GuildWarsEndOfWarRewardPopup>();
    public IMenu<GuildWarsEndOfSeasonRewardPopup> guildWarsEndOfSeasonRewardPopup => field ??= Create<GuildWarsEndOfSeasonRewardPopup>();
}

/// <summary>Base class for the results of a war and of a season. Players who have not taken part get no chest.</summary>
public abstract class AGuildWarsRewardPopup : ARankingPrizePopup
{
    private const float MissedChestSize = 170;

    /// <summary>
    /// Set by ShowPrize and taken by the first tap. Null means that there is nothing left to
    /// continue.
    /// </summary>
    private Action? _onContinue;
    private TextLabel _continue = null!;
    private SceneObject _notParticipated = null!;

    public void HandleOnContinueClicked()
    {
        // The callback is cleared first, so that a double tap runs it only once.
        var onContinue = _onContinue;
        _onContinue = null;
        if (onContinue == null) return;
        // Hiding starts before the callback, so that a popup opened by the callback comes after
        // this one has begun to go.
        AnimateHide();
        onContinue();
    }

    /// <summary>
    /// There are three outcomes. With participation and a known chest the chest shows, without
    /// participation the note shows, and with participation but no usable chest neither does.
    /// BuildPrize and BuildContinue must have run, as their widgets are used here.
    /// </summary>
    protected void ShowPrize(bool participated, ChestId? chest, Action onContinue)
    {
        _onContinue = onContinue;
        var products = Menus.Player.productsProgression;
        // A chest that the content does not have any more is skipped, so that the player can go on.
        var hasChest = participated && chest is { } prize && products.GetChestType(prize) != null;
        Prize.SetActive(hasChest);
        _notParticipated.SetActive(!participated);
        // The button promises to open something only if there is a chest, and otherwise just
        // continues.
        _continue.Say(hasChest ? TermOf(KalnLocalization.Ui.PvP_EndOfSeasonPopup_OpenButton_Label) : "UI/BattleEndScreen_Continue");
        if (chest is { } id && hasChest) ShowChest(products.GetChestType(id), products.GetChestNameLocalizationTerm(id));
    }

    /// <summary>Builds the guild's emblem with a light behind it.</summary>
    protected RectTransform BuildEmblem(float size, out SceneObject all)
    {
        // Only the height is fixed. The light is twice the size, 300 for an emblem of 150, so it
        // reaches beyond this place without making it taller. The out value is the whole block,
        // for callers that hide it, while the returned slot takes the emblem itself.
        var place = Shape.New<RectTransform>("Emblem", "", Body).Size(0, size);
        all = place.SceneObject;
        Light("gold/50", place, Align.MiddleCenter, 0, 0, size * 2, size * 2);
        return Slot("Emblem", place, Align.MiddleCenter, 0, 0, size, size);
    }

    /// <summary>
    /// Builds both the chest and the note for those who missed out. ShowPrize never shows the two
    /// together.
    /// </summary>
    protected void BuildPrize()
    {
        BuildChest(Body);
        var missed = Stack(Body, 6);
        _notParticipated = missed.SceneObject;
        var place = Row(missed);
        place.ChildAlignment = Align.MiddleCenter;
        // Tinted dark, so that the chest looks out of reach.
        Thing("chest", "common", place, Align.MiddleCenter, 0, 0, MissedChestSize).Flow().Color = new(0.45f, 0.48f, 0.58f);
        Text("UI/GuildWars_WarEndRewardPopup_NotParticipated", "heading.center", missed).In("muted");
    }

    /// <summary>
    /// Keeps only the label, because ShowPrize changes the words while the handler stays the same.
    /// </summary>
    protected void BuildContinue() => _continue = BuildTake(HandleOnContinueClicked).GetInChildren<TextLabel>(inactive: true)[0];
}

/// <summary>The result of a war: both scores, the player's reward, and the guild's place in the season.</summary>
public sealed class GuildWarsEndOfWarRewardPopup : AGuildWarsRewardPopup
{
    /// <summary>A good score for each battle. The real one is not known any more when the war is over.</summary>
    private const int UsualScorePerBattle = 2850;
    private const float EmblemSize = 150;

    /// <summary>
    /// The callbacks made in Build read this when they are tapped, so Show sets it before anything
    /// else.
    /// </summary>
    private GuildWarEndOfWarRewardDto _reward = null!;
    private GuildWarsVsWidget _vs = null!;
    private TextLabel _header = null!, _war = null!, _score = null!, _scoreName = null!, _rank = null!, _rankName = null!, _disclaimer = null!;
    private Fact _coins = null!;
    private Image _seasonChestImage = null!;
    private RectTransform _emblemPlace = null!;
    private SceneObject _emblem = null!;

    public void Show(GuildWarEndOfWarRewardDto reward, Action onContinue)
    {
        _reward = reward;
        // Gives back the emblem of an earlier Show. Without this a second victory would put
        // another one into the same slot.
        ReturnAllTrackedInstancesToPool();
        _emblem.SetActive(reward.win);
        if (reward.win) WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _emblemPlace).Show(reward.yourGuildIcon);
        _header.Say(KalnLocalization.GuildWars.EndOfWarRewardPopup_Headline, reward.win).In(reward.win ? "gold" : "enemy+35");
        _war.Say(KalnLocalization.GuildWars.EndOfWarRewardPopup_RewardHeadline, reward.phase, reward.numWarsInSeason);
        // The score widget gets the popup's pool before its own Show, which can then draw on it.
        _vs._widgetPool = WidgetPool;
        // The average comes from the shared state if there still is one, and otherwise from the
        // constant.
        _vs.Show(new(
            reward.yourGuildName, reward.opponentGuildName, reward.yourGuildIcon, reward.opponentGuildIcon, reward.score, reward.opponentScore, null, null, 0,
            Menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.CalculateAverageScorePerBattle() ?? UsualScorePerBattle, false, null, null, null, null, null, false, null, null, null, null));
        _score.Say(KalnLocalization.GuildWars.EndOfWarRewardPopup_FinalScore, reward.finalScore);
        // The factor is named only if it alone explains the final score. With 1001 points and 150
        // percent, 1001 * 150 / 100 gives 1501 in whole numbers, so a final score of 1501 shows
        // the factor 1.5 and any other shows the plain title. The cast to long keeps the product
        // from overflowing.
        if (reward.scoreFactorPercent != 100 && reward.finalScore == (long)reward.score * reward.scoreFactorPercent / 100)
            _scoreName.Say("UI/GuildWars_WarEndRewardPopup_FinalScore_Factor", ("FACTOR", reward.scoreFactorPercent / 100f));
        else _scoreName.Say("UI/GuildWars_WarEndPopup_FinalScore_Title");
        // Ranks count from zero, so a previous rank of 4 is written as 5. An unknown or unchanged
        // rank gives the plain caption.
        if (reward.previousRank is { } before && before != reward.rank) _rankName.Say("UI/GuildWars_WarEndRewardPopup_Season_Before", ("BEFORE", before + 1));
        else _rankName.Say("UI/GuildWars_WarEndRewardPopup_Season");
        KalnLocalization.GuildWars.EndOfWarRewardPopup_RankChange(_rank.Get<Localize>()!, reward.rank, reward.previousRank);
        ShowPrize(reward.participated, ChestOf(reward.rewardId), onContinue);
        // Coins need both participation and an amount above zero. The choice of sound below
        // depends on this too.
        var hasCoins = reward is { participated: true, guildWarCurrency: > 0 };
        _coins.SceneObject.SetActive(hasCoins);
        _coins.Say(false, text => KalnLocalization.GuildWars.BattleEndScreen_RewardAmountText(text, reward.guildWarCurrency));
        var seasonChest = ChestOf(reward.currentSeasonEndRewardId);
        _seasonChestImage.Sprite = Art.ThingArt.Get("chest", ChestLook.ColorOf(seasonChest is { } chest ? Menus.Player.productsProgression.GetChestType(chest) : null), 128);
        // Players who have not fought in the season have no chest that could be opened.
        (_seasonChestImage.Color, _seasonChestImage.RaycastTarget) = (seasonChest == null ? new(0.35f, 0.4f, 0.52f) : Color.White, seasonChest != null);
        // The last argument tells whether this was the last war of the season: war 4 of 4 gives
        // true, war 3 of 4 gives false.
        _disclaimer.Say(KalnLocalization.GuildWars.EndOfWarRewardPopup_Disclaimer(reward.win, reward.participated, reward.phase >= reward.numWarsInSeason));
        if (reward.win) SoundPlayer.Instance?.OnGuWaEndOfWarWinJingle();
        // Without coins the sad jingle is played, even after a victory.
        if (!hasCoins) SoundPlayer.Instance?.PlayGuWaEndOfWarLoseJingle();
        Open();
    }

    /// <summary>
    /// Turns a null or empty id into no chest, so that callers have a single case to check. The
    /// season popup uses it too.
    /// </summary>
    internal static ChestId? ChestOf(string? id) => string.IsNullOrEmpty(id) ? null : new(id);

    protected override void Build()
    {
        _emblemPlace = BuildEmblem(EmblemSize, out _emblem);
        _header = Text("", "display", Body).Rim(4);
        _war = Text("", "body.center", Body).In("muted+30");
        _vs = GuildWarsVsWidget.Create(Body, Width - 100);
        var facts = NumberRow(Body);
        // Also hands out the caption, because Show swaps it when a factor applies.
        _score = Number(facts, "UI/GuildWars_WarEndPopup_FinalScore_Title", out _scoreName);
        ((Component)_score.Transform.Parent!).Tell(() => TooltipManager?.ShowTitleDescription(_score.SceneObject, ArrowPosition.Up, (title, text) => KalnLocalization.GuildWars.EndOfWarFinalPosition_Tooltip(
            title, text, _reward.finalScore, _reward.scoreFactorPercent, _reward.scoreBreakdown?.winnerTotalCollectionPowerBonus ?? 0)));
        var season = Stack(facts, 2).Grow();
        _rank = Text("", "heading.center", season);
        // Show writes the rank through this component and expects to find it.
        _rank.SceneObject.Add<Localize>();
        _rankName = Text("UI/GuildWars_WarEndRewardPopup_Season", "caption.center", season);
        season.Tell(() => ShowTooltip(season, "UI/GuildWars_WarEndRewardPopup_Season", text => text.Show("UI/GuildWars_WarEndRewardPopup_Season_Text")));
        _seasonChestImage = Picture(null, facts, Align.MiddleCenter, 0, 0, 84, 84).Flow();
        _seasonChestImage.RaycastTarget = true;
        _seasonChestImage.Tap(() =>
        {
            // The id is checked again at the tap, as the picture is shared by all rewards and some
            // have no season chest.
            if (ChestOf(_reward.currentSeasonEndRewardId) is { } chest) Menus.viewCommandExecutor.ShowGenericChestContentPopup(chest);
        }).NameAtRest("UI/GuildWars_SeasonChest", "UI/GuildWars_SeasonChest_Text");
        BuildPrize();
        var more = Row(Body, 12);
        more.ChildAlignment = Align.MiddleCenter;
        _coins = Fact.Create(RewardWidget.SignOf(ResourceType.guildWarCurrency), more).Explain("Resources/guildWarCurrency_Plural", "Resources/guildWarCurrency_Description");
        // A reward without a breakdown gets an empty one, so that the tooltip can still open.
        var breakdown = Fact.Create("star", "gold", more, _ => TooltipManager?.ShowTitleDescription(
            more.SceneObject, ArrowPosition.Up, (title, text) => KalnLocalization.GuildWars.EndOfWarScoreBreakdown_Tooltip(title, text, _reward.scoreBreakdown ?? new())));
        breakdown.Say(false, "UI/GuildWars_WarEndRewardPopup_Tooltip_ScoreBreakdown_Title");
        _disclaimer = Text("", "body.center", Body).In("muted+30");
        BuildContinue();
    }

    private void ShowTooltip(Component anchor, string title, Action<Localize> describe) => TooltipManager?.ShowTitleDescription(anchor.SceneObject, ArrowPosition.Up, (header, text) =>
    {
        header.Show(title);
        describe(text);
    });
}

/// <summary>The result of a season: the guild's place, and its chest.</summary>
public sealed class GuildWarsEndOfSeasonRewardPopup : AGuildWarsRewardPopup
{
    private const float EmblemSize = 210;

    private RectTransform _emblemPlace = null!;
    private TextLabel _guild = null!, _rank = null!;
    private Countdown _next = null!;
    private TextLabel _disclaimer = null!;

    protected override string Title => "UI/PvP_EndOfSeasonPopup_Title";

    /// <summary>
    /// Unlike after a war, the emblem shows whatever the result was. A null start of the next
    /// season hides the line about it.
    /// </summary>
    public void Show(GuildWarEndOfSeasonRewardDto reward, TimeSpan? nextSeasonStart, Action onContinue)
    {
        ReturnAllTrackedInstancesToPool();
        WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _emblemPlace).Show(reward.guildIcon);
        _guild.Text = PlayerText.Of(reward.guildName);
        // The rank counts from zero, so 0 is shown as position 1.
        _rank.Say("UI/GuildWars_Leaderboard_Position", ("POSITION", reward.rank + 1));
        ShowPrize(reward.participated, GuildWarsEndOfWarRewardPopup.ChestOf(reward.rewardId), onContinue);
        var time = Menus.Player.TimeSource;
        // Without a next season the countdown gets the present moment as its end, which only
        // serves as a filler.
        _next.Show(time.GetServerTimeUtcAsDateTime() + (nextSeasonStart ?? default), time, (label, first, second) =>
            KalnLocalization.GuildWars.EndOfSeasonRewardPopup_Disclaimer(label, reward.participated, TimeStringUtil.OneLineFormat(first, second)));
        // Comes after the countdown's Show, because both work on the same label and the hiding has
        // to have the last word.
        _disclaimer.SceneObject.SetActive(nextSeasonStart != null);
        SoundPlayer.Instance?.OnGuWaEndOfSeasonJingle();
        Open();
    }

    protected override void Build()
    {
        // The block around the emblem is not kept, since this popup never hides it.
        _emblemPlace = BuildEmblem(EmblemSize, out _);
        _guild = Text("", "heading.center", Body);
        _rank = Text("", "display", Body).Rim(4).In("gold");
        BuildPrize();
        _disclaimer = Text("", "body.center", Body).In("muted+30");
        _next = Countdown.On(_disclaimer);
        BuildContinue();
    }
}

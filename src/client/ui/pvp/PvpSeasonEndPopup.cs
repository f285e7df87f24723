/*
 * Tells the player how an arena season ended and hands over to whatever the caller does with the
 * result. Build makes the parts that Show fills, so it has to have run before Show touches them.
 * Show stores the callback, sets texts, colours and the chest, opens the popup and then starts the
 * timed sounds in PlayImpacts. The button hides the popup and runs the stored callback. Show
 * enters a sound context that OnFinishedHiding leaves, so the two calls have to stay paired.
 */
using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on the first access and then kept in the property's own backing field, so later
    /// accesses get the same menu.
    /// </summary>
    public IMenu<PvpSeasonEndPopup> pvpSeasonEndPopup => field ??= Create<PvpSeasonEndPopup>();
}

/// <summary>The result of a season in the arena: the next league, the place and the chest.</summary>
public sealed class PvpSeasonEndPopup : ARankingPrizePopup
{
    /// <summary>
    /// Both delays are seconds counted from the opening. PlayImpacts waits for their difference, so
    /// ChestAfter must not be smaller than EmblemAfter.
    /// </summary>
    private const float Emblem = 300, EmblemAfter = 0.2f, ChestAfter = 0.7f;

    private Action? _onOkTapped;
    private Image _emblem = null!, _light = null!;
    private TextLabel _league = null!, _change = null!, _rating = null!, _position = null!, _trophies = null!, _button = null!;
    private SceneObject _noRewards = null!;
    private PvpLeagueChangeStyle _changeSign = null!;

    protected override string Title => "UI/PvP_EndOfSeasonPopup_Title";

    /// <summary>
    /// Missed seasons win over the league's change: a difference of -1 with 2 missed seasons gives
    /// missed, not down. Without missed seasons the sign decides, so -1 is down, 0 is stay and 2 is
    /// up.
    /// </summary>
    public static PvpLeagueChange GetLeagueChange(int leagueDiff, int amountOfMissedSeasons) =>
        amountOfMissedSeasons > 0 ? PvpLeagueChange.missed : leagueDiff < 0 ? PvpLeagueChange.down : leagueDiff == 0 ? PvpLeagueChange.stay : PvpLeagueChange.up;

    /// <param name="finalPosition">The place, counted from 0.</param>
    /// <param name="leagueDiff">The change of the league; positive for a higher one.</param>
    public void Show(
        Action onOkTapped, bool hasRewards, string? chestType, int chestTier, string? chestNameLocalizationTerm, int finalRating, int finalPosition, string newLeagueId, int leagueDiff,
        int amountOfMissedSeasons, int trophiesGained)
    {
        // Sounds of an earlier result must not go on.
        StopAll();
        _onOkTapped = onOkTapped;
        _emblem.Sprite = LeagueLook.EmblemOf(newLeagueId);
        _league.Say(KalnLocalization.PvP.LeagueName, newLeagueId).In(LeagueLook.ColorOf(newLeagueId));
        var change = GetLeagueChange(leagueDiff, amountOfMissedSeasons);
        _changeSign.SetLeagueChange(change);
        KalnLocalization.Ui.Pvp_EndOfSeasonPopup_LeagueChangeText(_change.Get<Localize>()!, change, amountOfMissedSeasons);
        // The colours follow leagueDiff alone, not the change computed above. After missed seasons
        // the text speaks of those, while its colour still shows whether the league rose or fell.
        _change.In(leagueDiff > 0 ? "green+15" : leagueDiff < 0 ? "enemy+35" : "text");
        _light.Color = Theme.Color(leagueDiff < 0 ? "enemy/35" : "gold/55");
        _rating.Text = Numbers.Write(finalRating);
        _position.ShowRank(finalPosition);
        _trophies.Text = Numbers.Write(trophiesGained);
        // The prize and the line about missing rewards exclude each other, and both are set on
        // every call because an earlier result may have left them the other way round.
        Prize.SetActive(hasRewards);
        _noRewards.SetActive(!hasRewards);
        _button.Say(hasRewards ? KalnLocalization.Ui.PvP_EndOfSeasonPopup_OpenButton_Label : KalnLocalization.Ui.PvP_EndOfSeasonPopup_OkButton_Label);
        if (hasRewards) ShowChest(chestType, chestNameLocalizationTerm, chestTier);
        SoundPlayer.Instance?.OnEnterContext(SoundContext.SeasonEnd);
        if (hasRewards) SoundPlayer.Instance?.OnSeasonEnd();
        else SoundPlayer.Instance?.OnShortSeasonEnd();
        Open();
        // A promotion makes the emblem pop more strongly (2.2) than staying or dropping (1.3). The
        // delay is the one PlayImpacts waits for, so that picture and sound meet.
        _emblem.Pop(EmblemAfter, leagueDiff > 0 ? 2.2f : 1.3f);
        Run(PlayImpacts(leagueDiff, hasRewards));
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        SoundPlayer.Instance?.OnExitContext(SoundContext.SeasonEnd);
    }

    private static IEnumerator PlayImpacts(int leagueDiff, bool hasRewards)
    {
        yield return new WaitSeconds(EmblemAfter);
        if (leagueDiff > 0) SoundPlayer.Instance?.OnSeasonEndImpactAdvance();
        else if (leagueDiff < 0) SoundPlayer.Instance?.OnSeasonEndImpactDrop();
        else SoundPlayer.Instance?.OnSeasonEndImpact();
        if (!hasRewards) yield break;
        // The first wait has used up 0.2 of the 0.7 seconds, so 0.5 remain until the chest's
        // sound.
        yield return new WaitSeconds(ChestAfter - EmblemAfter);
        SoundPlayer.Instance?.OnSeasonEndImpactChest();
    }

    public void OnOpenButton()
    {
        // The callback is cleared first, so that a double tap runs it only once.
        var onOkTapped = _onOkTapped;
        _onOkTapped = null;
        // Null here means that the button was already used for this result, and the tap is
        // ignored.
        if (onOkTapped == null) return;
        AnimateHide();
        onOkTapped();
    }

    protected override void Build()
    {
        var top = Shape.New<RectTransform>("League", "", Body).Size(0, Emblem);
        _light = Light("gold/55", top, Align.MiddleCenter, 0, 0, Emblem * 2, Emblem * 2);
        _emblem = Picture(null, top, Align.MiddleCenter, 0, 0, Emblem, Emblem);
        _changeSign = PvpLeagueChangeStyle.Create(top, 72);
        // With an emblem of 300 the offsets are 126 and -96 from its centre, which puts the sign
        // near a corner of the emblem. They scale with Emblem.
        At(_changeSign, Align.MiddleCenter, Emblem * 0.42f, -Emblem * 0.32f, 72, 72);
        _league = Text("", "display", Body).Rim(4);
        (_league.MinSize, _league.MaxSize) = (50, 96);
        _change = Text("", "body.center", Body);
        // Show fetches this component without a null check, so it has to exist from here on.
        if (_change.Get<Localize>() == null) _change.SceneObject.Add<Localize>();
        var facts = NumberRow(Body);
        _rating = Number(facts, "UI/PvP_Tooltip_RatingPoints");
        _position = Number(facts, "UI/PvP_Tooltip_Position");
        _trophies = Number(facts, "UI/PvP_Tooltip_LifetimeTrophies");
        BuildChest(Body);
        _noRewards = Text("UI/PvP_EndOfSeasonPopup_NoRewards", "body.center", Body).In("muted").SceneObject;
        // Only the button's label is kept, as Show changes its words between opening a chest and a
        // plain OK. Inactive children are searched too, so the label is found even while it is
        // hidden.
        _button = BuildTake(OnOpenButton).GetInChildren<TextLabel>(inactive: true)[0];
    }
}

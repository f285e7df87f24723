/*
 * Two popups for guild wars: one invites the player to the war or lists three conditions with a
 * mark for each, the other announces that one side lost all its zones. MenuSystems creates each on
 * first access and keeps it in the property's backing field. Build lays out the widgets and stores
 * those that change later, and Show fills them, so Show depends on Build having run. The rows of
 * the first popup and the counts of the second are filled by index, so Build and Show have to
 * agree on the order.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsWelcomePopup> guildWarsWelcomePopup => field ??= Create<GuildWarsWelcomePopup>();
    public IMenu<GuildWarsWipeOutPopup> guildWarsWipeOutPopup => field ??= Create<GuildWarsWipeOutPopup>();
}

/// <summary>Invites the player to the next war, or tells what is missing for it.</summary>
public sealed class GuildWarsWelcomePopup : PanelPopup
{
    /// <summary>
    /// Each value is the index of its row in _rows and, plus one, the number in the text keys of
    /// the last two. The values therefore have to run from 0 without gaps, and a reordering would
    /// put marks beside the wrong names.
    /// </summary>
    public enum Requirement { MinimumPowerLevel = 0, InAnEligibleGuild = 1, ZoneClaimed = 2 }

    private TextLabel _header = null!, _text = null!, _continue = null!;
    private Countdown _nextWar = null!;
    private SceneObject _picture = null!, _requirements = null!;
    /// <summary>
    /// The length has to equal the number of Requirement values: Build casts the index to the enum,
    /// and Show indexes by the enum.
    /// </summary>
    private readonly (TextLabel Name, Image Mark)[] _rows = new (TextLabel, Image)[3];
    /// <summary>
    /// Kept after Show because the tooltips are composed when a row is tapped. The empty start
    /// value spares Explain a null check.
    /// </summary>
    private GuildWarEligibilityDto _needed = new();

    /// <param name="unmet">The missing conditions; empty for an invitation.</param>
    /// <param name="needed">The necessary levels of the player and of the guild.</param>
    public void Show(IReadOnlyCollection<Requirement> unmet, GuildWarEligibilityDto needed, TimeSpan nextWarIn)
    {
        _needed = needed;
        var isWelcome = unmet.Count == 0;
        _picture.SetActive(isWelcome);
        _requirements.SetActive(!isWelcome);
        _header.Say(isWelcome ? "UI/GuildWars_WelcomePopup_Title" : "UI/GuildWars_WelcomePopup_NotEligable_Title");
        // The wording was set in Build and stays the same, so here it is just switched on or off.
        _text.SceneObject.SetActive(isWelcome);
        _continue.Say(isWelcome ? KalnLocalization.GuildWars.WelcomePopup_ContinueButton_Welcome : KalnLocalization.GuildWars.WelcomePopup_ContinueButton_Ineligible);
        // The countdown wants a moment and not a span: at 10:00 server time with two hours to go
        // it gets 12:00. For zero or a negative span it gets null instead of a moment that has
        // passed.
        var time = Menus.Player.TimeSource;
        // The place has to be taken during the preparation, so that this time is shown instead of the war's beginning.
        if (unmet.Contains(Requirement.ZoneClaimed) && GuildWarsCommandHelper.OnlyWatches(Menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State))
            GuildWarsCommandHelper.ShowWhenToEnlist(_nextWar, Menus.Player);
        else _nextWar.Show(nextWarIn > TimeSpan.Zero ? time.GetServerTimeUtcAsDateTime() + nextWarIn : null, time, (label, first, second) =>
            KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForWar(label, TimeStringUtil.OneLineFormat(first, second)));
        // Runs for an invitation, too. The list is hidden then, and with nothing unmet each row
        // gets the green check.
        foreach (var requirement in Enum.GetValues<Requirement>())
        {
            var (name, mark) = _rows[(int)requirement];
            var isMet = !unmet.Contains(requirement);
            // The power level has its own method. The others build their key from the value:
            // InAnEligibleGuild (1) gives Condition2, ZoneClaimed (2) gives Condition3.
            if (requirement == Requirement.MinimumPowerLevel) name.Say(KalnLocalization.GuildWars.WelcomePopup_NotEligible_PowerLevel, needed.minPowerLevel);
            else name.Say($"UI/GuildWars_WelcomePopup_NotEligable_Condition{(int)requirement + 1}", ("LEVEL", needed.minGuildLevel));
            (mark.Sprite, mark.Color) = (Theme.Icon(isMet ? "check" : "close"), Theme.Color(isMet ? "green+15" : "enemy+30"));
        }
        AnimateShow();
    }

    protected override void Build()
    {
        _header = Text("", "title.center", Body);
        var picture = Shape.New<RectTransform>("Picture", "", Body).Size(0, 260);
        _picture = picture.SceneObject;
        Light("gold/45", picture, Align.MiddleCenter, 0, 0, 520, 520);
        Thing("blade", "legendary", picture, Align.MiddleCenter, 0, 0, 250);
        _text = Text("UI/GuildWars_WelcomePopup_Text", "body.center", Body);
        var list = Stack(Body, 10);
        _requirements = list.SceneObject;
        for (var i = 0; i < _rows.Length; i++)
        {
            // A copy for each pass, because the tap handler below runs long after the loop. It
            // would see i at its final value, 3.
            var requirement = (Requirement)i;
            var row = Row(list, 16, "line");
            row.Padding = new(22, 22, 18, 18);
            // Created before the name. Inside the tuple, which is evaluated from left to right, it
            // would come second.
            var mark = Sign("check", "green", row, 44);
            _rows[i] = (Text("", "heading", row).Grow(), mark);
            row.Tell(() => TooltipManager?.ShowDescription(row.SceneObject, ArrowPosition.Down, text => Explain(text, requirement)));
        }
        _nextWar = Countdown.On(Text("", "body.center", Body).In(GuildWarsCommandHelper.GetPhaseColor(GuildWarsStatus.None)));
        var button = Act(KalnLocalization.GuildWars.WelcomePopup_ContinueButton_Welcome, "button.primary", Body, HandleOnCloseTapped).Main();
        // Act returns the button, but Show has to change its words, so the label is searched for
        // inside it. This relies on the button having at least one label.
        _continue = button.GetInChildren<TextLabel>(inactive: true)[0];
    }

    private void Explain(Localize text, Requirement requirement)
    {
        // Reads _needed at the time of the tap, so the tooltip names the levels of the latest
        // Show. ZoneClaimed falls to the default branch, which has no level to name.
        switch (requirement)
        {
            case Requirement.MinimumPowerLevel: KalnLocalization.GuildWars.WelcomePopup_NotEligable_Condition1_Tooltip(text, _needed.minPowerLevel); break;
            case Requirement.InAnEligibleGuild: KalnLocalization.GuildWars.WelcomePopup_NotEligable_Condition2_Tooltip(text, _needed.minGuildLevel); break;
            default: KalnLocalization.GuildWars.WelcomePopup_NotEligable_Condition3_Tooltip(text); break;
        }
    }
}

/// <summary>Tells that all zones of a side were destroyed.</summary>
public sealed class GuildWarsWipeOutPopup : PanelPopup
{
    private TextLabel _header = null!, _text = null!;
    private Image _light = null!, _sign = null!;
    /// <summary>
    /// Index 0 counts what the player's guild did, index 1 what the enemy did. Build styles the two
    /// boxes in the same order.
    /// </summary>
    private readonly TextLabel[] _counts = new TextLabel[2];

    /// <param name="team">The side whose zones were destroyed.</param>
    /// <param name="friendlyWipeOuts">How often the player's guild has destroyed all enemy zones.</param>
    public void Show(FrontLineAffiliation team, int friendlyWipeOuts, int enemyWipeOuts)
    {
        // The team is the side that lost its zones, so Friendly is the bad news: it leads to the
        // enemy colours here and below, while Enemy leads to gold.
        var isOurs = team == FrontLineAffiliation.Friendly;
        _header.Say(text => KalnLocalization.GuildWars.WarStatusPopup_ActivityLog_Wipeout(text, 0, isLong: false, isEnemy: isOurs)).In(isOurs ? "enemy+35" : "gold");
        // The name of the enum value is part of the key, as in
        // UI/GuildWars_WipeOutPopup_Text_Friendly. Renaming a value would break the look-up.
        _text.Say($"UI/GuildWars_WipeOutPopup_Text_{team}");
        (_light.Color, _sign.Color) = (Theme.Color(isOurs ? "enemy/50" : "gold/55"), Theme.Color(isOurs ? "enemy+25" : "gold"));
        (_counts[0].Text, _counts[1].Text) = (Numbers.Write(friendlyWipeOuts), Numbers.Write(enemyWipeOuts));
        // Both sounds are started one right after the other. Without a SoundPlayer the popup is
        // shown in silence.
        SoundPlayer.Instance?.OnGuildBossBombExplode();
        SoundPlayer.Instance?.OnRaidShort();
        AnimateShow();
        _sign.Pop(0.15f, 1.8f);
    }

    protected override void Build()
    {
        var picture = Shape.New<RectTransform>("Picture", "", Body).Size(0, 220);
        _light = Light("gold/55", picture, Align.MiddleCenter, 0, 0, 480, 480);
        _sign = Sign("fire", "gold", picture, Align.MiddleCenter, 0, 0, 190);
        _header = Text("", "title.center", Body);
        _text = Text("", "body.center", Body).In("muted+30");
        var counts = Row(Body, 12);
        counts.ExpandWidth = true;
        for (var i = 0; i < 2; i++)
        {
            var side = Stack(counts, 2, i == 0 ? "line.own" : "line.enemy").Grow();
            side.Padding = new(16, 16, 14, 14);
            _counts[i] = Text("", "title.center", side);
            Text(i == 0 ? "UI/GuildWars_WipeOutPopup_ByUs" : "UI/GuildWars_WipeOutPopup_ByThem", "caption.center", side);
        }
        Act(KalnLocalization.GuildWars.WelcomePopup_ContinueButton_Ineligible, "button.primary", Body, HandleOnCloseTapped).Main();
    }
}

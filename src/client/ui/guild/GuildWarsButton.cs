/*
 * Builds the guild war card and keeps it in step with the war. Create lays out the parts for all
 * states at once, and Show switches them on or off according to the unlock state and the shared
 * war state. While the card is unlocked, OnFrame compares the status with the shown one and calls
 * Show when it differs. A tap opens the war or explains why it is locked.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The card of the guild war. During a war it shows the emblems of both guilds.</summary>
public sealed class GuildWarsButton : Behaviour
{
    private const float EmblemSize = 160;

    /// <summary>
    /// Index 0 is the player's own guild on the left, 1 the enemy on the right. Create and Show
    /// both depend on this order.
    /// </summary>
    private readonly (GuildEmblemWidget Emblem, Image Light)[] _guilds = new (GuildEmblemWidget, Image)[2];
    private MenuSystems _menus = null!;
    private SceneObject _outsideGuildWarContainer = null!, _timePlace = null!, _lock = null!;
    private TextLabel _status = null!, _versus = null!;
    private Countdown _time = null!;
    private readonly IntervalScheduler _everySecond = new(1);

    /// <summary>The shown status; null while guild wars are locked.</summary>
    private string? _words;

    internal static GuildWarsButton Create(MenuSystems menus, GuiId guiId, EngineObject parent)
    {
        // The tap handler is needed before the component exists, so the lambda captures this
        // variable, which is assigned on the next step. It is read only at a tap.
        GuildWarsButton it = null!;
        var card = GuildWay.Create(parent, "tile.rare", "UI/GameMode_Screen_GuildWars_Title", () => it.HandleOnClicked());
        it = card.SceneObject.Add<GuildWarsButton>();
        it._menus = menus;
        var war = Shape.New<RectTransform>("War", "", card).Stretch();
        for (var i = 0; i < 2; i++)
        {
            // The factor mirrors the offsets for the right side. The emblem sits at 46 from the
            // left edge and at -46 from the right one, so both are inside; the lights, at -84 and
            // 84, are shifted outwards.
            var (corner, inwards) = i == 0 ? (Align.MiddleLeft, 1) : (Align.MiddleRight, -1);
            var light = Light(i == 0 ? "own/55" : "enemy/55", war, corner, -84 * inwards, 40, 420, 420);
            var emblem = menus.WidgetPool.GetInstance(guiId, menus.WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), war);
            it._guilds[i] = (At(emblem, corner, 46 * inwards, 40, EmblemSize, EmblemSize), light);
        }
        it._versus = Text("UI/GuildsScreen_GuildWarsButton_Versus", "title.center", war, Align.MiddleCenter, 0, 40, 100, 70, Align.MiddleCenter).Rim();
        it._outsideGuildWarContainer = Thing("blade", "rare", card, Align.UpperCenter, 0, -30, 220).SceneObject;
        Shade("down", "ink/90", card, 5, 5, 5, GuildWay.Height * 0.42f);
        Text("UI/GameMode_Screen_GuildWars_Title", "heading", card, Align.LowerLeft, GuildWay.Edge, 66, 460, 52).Rim();
        it._status = Text("", "body", card, Align.LowerLeft, GuildWay.Edge, 24, 460, 40).Rim().In("rare+45");
        (it._status.MinSize, it._status.MaxSize) = (24, it._status.FontSize);
        var time = At(Row(card, 8, "pill"), Align.UpperLeft, 12, -12, 270, 48);
        (time.Padding, it._timePlace) = (new(14, 14, 0, 0), time.SceneObject);
        Sign("clock", "gold", time, 32);
        it._time = Countdown.On(Text("", "body", time));
        it._lock = Sign("lock", "muted+20", card, Align.UpperRight, -16, -14, 48).SceneObject;
        ImprovementWidget.SetUp(card, menus.Player.ImprovementCalculator.GetForGuildWarsGameModeButton, x: 4, y: 4);
        return it;
    }

    public void Show(bool isVisible)
    {
        SceneObject.SetActive(isVisible);
        // The war is null when there is none to show; the time and both emblems are then hidden
        // below.
        var (war, _) = _menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();
        var isOpen = _menus.Player.FeatureUnlocker.HasUnlockedGuildWar();
        _lock.SetActive(!isOpen);
        // Null restores the image's default material, so the colours come back once the feature is
        // unlocked.
        foreach (var image in new[] { Get<Image>()!, _outsideGuildWarContainer.Get<Image>()! }) image.Material = isOpen ? null : KalnVisuals.GetUIGreyScaleMaterial();
        _status.In(isOpen ? "rare+45" : "muted+20");
        // Null also stops the check in OnFrame, since the locked texts do not follow the phases.
        _words = isOpen ? GuildWarsCommandHelper.GetStatus(_menus.Player) : null;
        // Three cases: the war's status when unlocked, "coming soon" when the feature is not
        // enabled, and otherwise the power level that is still needed.
        if (_words != null) _status.Say(_words);
        else if (!_menus.Player.FeatureUnlocker.IsGuildWarEnabled()) _status.Say(KalnLocalization.Flyouts.ComingSoon);
        else _status.Say(KalnLocalization.GuildWars.GameModeButton_Locked, GuildWarsCommandHelper.GetPowerLevelNeeded(_menus.Player));
        _timePlace.SetActive(war != null);
        // The countdown takes a point in time, not a duration. With 90 minutes left at a server
        // time of 12:00, it gets 13:30, and it runs on the same time source from which that was
        // calculated.
        _time.Show(
            war == null ? null : _menus.Player.TimeSource.GetServerTimeUtcAsDateTime() + war.GetTimeLeft(), _menus.Player.TimeSource,
            (label, first, second) =>
            {
                // Only in the phase of this type is the time worded as the end of the war; in
                // others the bare time is shown.
                if (war is IGuildWarPhaseProgression) KalnLocalization.GuildWars.GameModeButton_WarEnd(label, TimeStringUtil.OneLineFormat(first, second));
                else label.SetRawText(TimeStringUtil.OneLineFormat(first, second));
            }, _menus.Refresh);
        for (var i = 0; i < 2; i++)
        {
            // Without a war, team or guild data this is null, which hides the emblem and its light
            // together.
            var guild = war?.GetTeamData(i == 0 ? FrontLineAffiliation.Friendly : FrontLineAffiliation.Enemy)?.guildWarGuildData;
            var (emblem, light) = _guilds[i];
            emblem.SceneObject.SetActive(guild != null);
            light.SceneObject.SetActive(guild != null);
            if (guild != null) emblem.Show(guild.icon);
        }
        // Before the war the enemy is not known.
        var isKnown = Array.TrueForAll(_guilds, it => it.Emblem.SceneObject.ActiveSelf);
        // The versus sign and the blade exclude each other. If only the own guild is known, its
        // emblem appears together with the blade. ActiveSelf reads each emblem's own state, so the
        // result is also right when the card itself is hidden.
        _versus.SceneObject.SetActive(isKnown);
        _outsideGuildWarContainer.SetActive(!isKnown);
    }

    /// <summary>The status tells the time until the next phase, which may begin while the page is open.</summary>
    protected override void OnFrame()
    {
        // The order of the conditions matters: the status is worked out only when the scheduler is
        // due, not in each frame. A changed status redraws the whole card, because a new phase can
        // also change the emblems and the countdown.
        if (_words != null && _everySecond.IsScheduled() && GuildWarsCommandHelper.GetStatus(_menus.Player) != _words) Show(isVisible: true);
    }

    public void HandleOnClicked()
    {
        var player = _menus.Player;
        if (player.FeatureUnlocker.HasUnlockedGuildWar())
        {
            Open();
            return;
        }
        // Distinguishes the same cases as Show, so that the message matches the status on the
        // card.
        if (player.FeatureUnlocker.IsGuildWarEnabled())
            _menus.FlyoutManager.ShowGenericMessage(label => KalnLocalization.GuildWars.GameModeButton_Locked(label, GuildWarsCommandHelper.GetPowerLevelNeeded(player)), SceneObject);
        else _menus.FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, SceneObject);
        // In cheat mode a second message follows the explanation and offers Open, which does not
        // check the unlock state itself.
        if (player.FeatureUnlocker.IsCheatModeEnabled()) _menus.FlyoutManager.ShowCheatOverrideMessage(Open);
    }

    private void Open() => _menus.viewCommandExecutor.ToGuildWars(isPlayerAction: true);
}

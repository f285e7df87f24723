using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The war of the guild: while one runs, both guilds with their signs.</summary>
public sealed class GuildWarsButton : Behaviour
{
    private const float EmblemSize = 160;

    private readonly GuildEmblemWidget[] _emblems = new GuildEmblemWidget[2];
    private MenuSystems _menus = null!;
    private SceneObject _inGuildWarContainer = null!, _outsideGuildWarContainer = null!, _timePlace = null!, _lock = null!;
    private TextLabel _status = null!;
    private Countdown _time = null!;

    internal static GuildWarsButton Create(MenuSystems menus, GuiId guiId, EngineObject parent)
    {
        GuildWarsButton it = null!;
        var card = GuildWay.Create(parent, "tile.rare", "UI/GameMode_Screen_GuildWars_Title", () => it.HandleOnClicked());
        it = card.SceneObject.Add<GuildWarsButton>();
        it._menus = menus;
        Light("own/55", card, Align.MiddleLeft, -120, 60, 420, 420);
        Light("enemy/55", card, Align.MiddleRight, 120, 60, 420, 420);
        var war = Shape.New<RectTransform>("War", "", card).Stretch();
        for (var i = 0; i < 2; i++)
        {
            it._emblems[i] = menus.WidgetPool.GetInstance(guiId, menus.WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), war);
            At(it._emblems[i], i == 0 ? Align.MiddleLeft : Align.MiddleRight, i == 0 ? 46 : -46, 40, EmblemSize, EmblemSize);
        }
        Text("UI/GuildsScreen_GuildWarsButton_Versus", "title.center", war, Align.MiddleCenter, 0, 40, 100, 70, Align.MiddleCenter).Rim();
        it._inGuildWarContainer = war.SceneObject;
        it._outsideGuildWarContainer = Thing("blade", "rare", card, Align.UpperCenter, 0, -30, 220).SceneObject;
        Shade("down", "ink/90", card, 5, 5, 5, GuildWay.Height * 0.42f);
        Text("UI/GameMode_Screen_GuildWars_Title", "heading", card, Align.LowerLeft, GuildWay.Edge, 66, 460, 52).Rim();
        it._status = Text("", "body", card, Align.LowerLeft, GuildWay.Edge, 24, 460, 40).Rim().In("rare+45");
        (it._status.MinSize, it._status.MaxSize) = (24, it._status.FontSize);
        var time = At(Row(card, 8, "pill"), Align.UpperLeft, 12, -12, 214, 48);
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
        var (war, _) = _menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();
        var isOpen = _menus.Player.FeatureUnlocker.HasUnlockedGuildWar();
        _lock.SetActive(!isOpen);
        if (isOpen) _status.Say(GuildWarsCommandHelper.GetStatus(_menus.Player));
        else _status.Say(KalnLocalization.GuildWars.GameModeButton_Locked, GuildWarsCommandHelper.GetPowerLevelNeeded(_menus.Player));
        _timePlace.SetActive(war != null);
        _inGuildWarContainer.SetActive(war != null);
        _outsideGuildWarContainer.SetActive(war == null);
        _time.Show(
            war == null ? null : _menus.Player.TimeSource.GetServerTimeUtcAsDateTime() + war.GetTimeLeft(), _menus.Player.TimeSource,
            (label, first, second) => label.SetRawText(TimeStringUtil.OneLineFormat(first, second)), _menus.Refresh);
        for (var i = 0; i < 2; i++)
        {
            var guild = war?.GetTeamData(i == 0 ? FrontLineAffiliation.Friendly : FrontLineAffiliation.Enemy)?.guildWarGuildData;
            _emblems[i].SceneObject.SetActive(guild != null);
            if (guild != null) _emblems[i].Show(guild.icon);
        }
    }

    public void HandleOnClicked()
    {
        var player = _menus.Player;
        if (player.FeatureUnlocker.HasUnlockedGuildWar())
        {
            Open();
            return;
        }
        _menus.FlyoutManager.ShowGenericMessage(label => KalnLocalization.GuildWars.GameModeButton_Locked(label, GuildWarsCommandHelper.GetPowerLevelNeeded(player)), SceneObject);
        if (player.FeatureUnlocker.IsCheatModeEnabled()) _menus.FlyoutManager.ShowCheatOverrideMessage(Open);
    }

    private void Open() => _menus.viewCommandExecutor.ToGuildWars(isPlayerAction: true);
}

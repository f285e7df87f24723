/*
 * Builds and fills the guild chat's bubbles for shared battles. The abstract base lays out the
 * sender's name and, under it, a row whose text column starts with the battle's title; each
 * subclass extends Build to add its own parts to that row or column. Show in a subclass hands the
 * common data to ShowSender and then fills those parts. Build has to run before Show, since Show
 * writes to the labels and pictures that Build creates.
 */
using Art;
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A member shows a battle.</summary>
public abstract class AChatReplayWidget : ChatMessageWidget
{
    private RectTransform _face = null!;
    private TextLabel _playerNameText = null!;
    private Localize _titleLocalize = null!;
    private DateTime _time;

    public override DateTime GetTime() => _time;

    /// <summary>Beside what the battle is called.</summary>
    protected HorizontalLayout Line { get; private set; } = null!;

    /// <summary>Below what the battle is called.</summary>
    protected VerticalLayout Words { get; private set; } = null!;

    protected override void Build()
    {
        (_face, var bubble) = BuildBubble();
        bubble.ExpandWidth = true;
        _playerNameText = Text("", "body", bubble).In("own+50");
        Line = Row(bubble, 18);
        Words = Stack(Line, 2).Grow();
        _titleLocalize = Text("", "body", Words).SceneObject.Add<Localize>();
    }

    protected void ShowSender(ChatMessageWidgetData data, GameMode gameMode, bool isMine)
    {
        TakeSide(isMine);
        // Stored before UpdateTime is called, so that GetTime already gives this message's time
        // during that call.
        _time = data.Time;
        UpdateTime();
        KalnLocalization.Guilds.Chat.Replay.Title(_titleLocalize, gameMode);
        ShowName(_playerNameText, data.PlayerName, data.Role);
        ShowAvatar(_face, data.Avatar);
    }
}

public sealed class ChatReplayWidget : AChatReplayWidget
{
    private const float PictureSize = 116;

    /// <param name="GameModeData">What is special about battles of the mode.</param>
    public sealed record ChatReplayWidgetData(string PlayerName, AvatarData Avatar, GuildMemberRole Role, DateTime Time, string ReplayId, GameMode GameMode, IReplayMetaDataDto? GameModeData)
        : ChatMessageWidgetData(PlayerName, Avatar, Role, Time);

    private TextLabel _playableLocalize1 = null!, _playableLocalize2 = null!;
    private Image _guildBossUnitImage = null!;
    /// <summary>
    /// Replaced by each Show and read only when play is pressed, so a widget that is shown again
    /// starts the replay it shows now.
    /// </summary>
    private ChatReplayWidgetData _data = null!;

    public void Show(ChatReplayWidgetData data, bool isMine)
    {
        _data = data;
        ShowSender(data, data.GameMode, isMine);
        // Stays null if there is no metadata, if it is of another type, or if it has no
        // bossUnitId; the bubble then shows just the sender, the title and the play button.
        var boss = data.GameModeData is GuildBossReplayMetaDataDto { bossUnitId: not null } known ? known : null;
        // Switched on as well as off, because the same widget may have shown a battle of the other
        // kind before.
        foreach (var part in (ReadOnlySpan<Component>)[_playableLocalize1, _playableLocalize2, _guildBossUnitImage]) part.SceneObject.SetActive(boss != null);
        if (boss?.bossUnitId is not { } unitId) return;
        _playableLocalize1.Say(KalnLocalization.Units.ColouredRarityNameTerm((UnitRarity)boss.rarity));
        _playableLocalize2.Say(KalnLocalization.Units.UnitNameTerm(unitId));
        // Without a replay sprite for this boss, its portrait is used instead.
        _guildBossUnitImage.Sprite = KalnVisuals.GuildBossReplaySprite(unitId) ?? PortraitArt.Get(UnitArt.Look(unitId) with { IsBoss = true }, 256, clear: true);
    }

    public void HandleOnPlayPressed() => ViewCommandExecutor.FetchAndPlayReplay(_data.ReplayId, _data.GameModeData!);

    protected override void Build()
    {
        base.Build();
        _guildBossUnitImage = Picture(null, Line, Align.MiddleCenter, 0, 0, PictureSize, PictureSize).Flow();
        // The base has already put the text column into the row, so the picture is moved to the
        // front. The play button is added later and comes last: picture, text, button.
        _guildBossUnitImage.Transform.SiblingIndex = 0;
        (_playableLocalize1, _playableLocalize2) = (Text("", "caption", Words), Text("", "heading", Words));
        Act("", "button.info", Line, HandleOnPlayPressed, "play").SceneObject.Name = "UI/GuildScreen_Chat_Replay_Play";
    }
}

/// <summary>It was fought by other rules than those of this game.</summary>
public sealed class ChatLockedReplayWidget : AChatReplayWidget
{
    /// <param name="ReplayIsOlder">Otherwise the player needs a newer game.</param>
    public sealed record ChatLockedReplayWidgetData(string PlayerName, AvatarData Avatar, GuildMemberRole Role, DateTime Time, GameMode GameMode, bool ReplayIsOlder)
        : ChatMessageWidgetData(PlayerName, Avatar, Role, Time);

    private Localize _unplayableLocalize = null!;

    public void Show(ChatLockedReplayWidgetData data, bool isMine)
    {
        ShowSender(data, data.GameMode, isMine);
        KalnLocalization.Guilds.Chat.Replay.UnplayableText(_unplayableLocalize, data.ReplayIsOlder);
    }

    protected override void Build()
    {
        // Has to come first, as it creates the Words column that the next label goes into.
        base.Build();
        _unplayableLocalize = Text("", "caption", Words).SceneObject.Add<Localize>();
    }
}

/*
 * Shows the two guilds of a war face to face, with a bar that divides their scores and a row below
 * for chests, attacks left or wipe-outs. Create builds the shapes once; in the arrays index 0 is
 * the player's side on the left, index 1 the enemy's on the right. Show fills the upper part,
 * animates the bar and keeps its data in _lastData. ShowBelow draws the lower row from _lastData
 * and _showChests alone, so the view can be switched without new data. Taps on the bar and the
 * chests read _lastData too, so they do nothing after Hide.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Both guilds of a war with their scores. Below them stand either the rewards of the war, or how often each side has destroyed all enemy zones.</summary>
public sealed class GuildWarsVsWidget : Behaviour
{
    /// <param name="FriendlyWipeOuts">How often the player's guild has destroyed all enemy zones.</param>
    /// <param name="GainedFriendlyScore">The points of the last battle, which are added visibly.</param>
    /// <param name="IsUpdate">Whether the same war was shown a moment ago, so that changes are animated.</param>
    /// <param name="HighlightWinChest">Whether the player's guild is ahead.</param>
    /// <param name="FriendlyTotalTokens">The attacks that the player's guild has left.</param>
    public sealed record ViewData(
        string? FriendlyGuildName, string? EnemyGuildName, string? FriendlyGuildEmblem, string? EnemyGuildEmblem, int FriendlyScore, int EnemyScore, int? FriendlyWipeOuts = null,
        int? EnemyWipeOuts = null, int? GainedFriendlyScore = null, int AverageScorePerBattle = 0, bool IsUpdate = false, Action? HandleOnFriendlyGuildClicked = null,
        Action? HandleOnEnemyGuildClicked = null, Action<Transform>? HandleOnProgressBarClicked = null, string? WinChestType = null, string? LossChestType = null, bool HighlightWinChest = false,
        int? FriendlyTotalTokens = null, int? EnemyTotalTokens = null, Action? HandleOnWinChestClicked = null, Action? HandleOnLossChestClicked = null);

    /// <summary>
    /// BarEdge is the share of the bar that each side keeps whatever the score. BarAbove centres
    /// the bar beside the emblems: (104 - 84) / 2 leaves 10 above and below.
    /// </summary>
    private const float EmblemSize = 104, ChestSize = 64, BarEdge = 0.1f, BarHeight = 84, NameHeight = 34, BarAbove = (EmblemSize - BarHeight) / 2;

    /// <summary>
    /// While this is null, Show leaves out the emblems and fills in all the rest.
    /// </summary>
    public IWidgetPool? _widgetPool;
    private GuildEmblemWidget _emblemTemplate = null!;
    private readonly RectTransform[] _emblems = new RectTransform[2];
    private readonly TextLabel[] _names = new TextLabel[2], _scores = new TextLabel[2], _tokens = new TextLabel[2], _wipeOuts = new TextLabel[2];
    private readonly Image[] _chests = new Image[2];
    private RectProgressBar _balance = null!;
    private SceneObject _below = null!, _chestRow = null!, _wipeOutRow = null!;
    private HorizontalLayout _prizes = null!;
    private RectTransform _guilds = null!;
    private float _width;
    /// <summary>
    /// Null before the first Show and after Hide. Otherwise it is what the next update is compared
    /// with.
    /// </summary>
    private ViewData? _lastData;
    private bool _showChests = true;

    public void Show(ViewData data)
    {
        // A war that is newly shown starts with its chests, while an update keeps the view that
        // was chosen. The old data is drawn for a moment here; the ShowBelow at the end draws the
        // new.
        if (!data.IsUpdate) EnableChestsView();
        // The emblems go back before others are fetched, or each update would put one more into
        // the same slot.
        _widgetPool?.ReturnAllTrackedInstances(this);
        for (var i = 0; i < 2; i++)
        {
            var isOwn = i == 0;
            var (name, emblem, score, onTap) = isOwn
                ? (data.FriendlyGuildName, data.FriendlyGuildEmblem, data.FriendlyScore, data.HandleOnFriendlyGuildClicked)
                : (data.EnemyGuildName, data.EnemyGuildEmblem, data.EnemyScore, data.HandleOnEnemyGuildClicked);
            if (emblem != null) _widgetPool?.GetTrackedInstance(this, GuiId.GuildWarsScreen, _emblemTemplate, _emblems[i]).Show(emblem, onPressed: _ => onTap?.Invoke(), isTappable: onTap != null);
            _names[i].Say(name == null ? "UI/GuildWars_Team_Unknown" : PlayerText.Of(name));
            _scores[i].Say(KalnLocalization.GuildWars.WarZoneView_Points, score);
        }
        // The bar starts from the scores shown last, or, without an update or earlier data, from
        // the own score less the gain. With 300 points, 100 of them gained, against 200 it starts
        // at 0.5 (200 to 200) and runs to 0.58 (300 to 200).
        var before = data.IsUpdate && _lastData is { } last ? GetBalance(last.FriendlyScore, last.EnemyScore) : GetBalance(data.FriendlyScore - (data.GainedFriendlyScore ?? 0), data.EnemyScore);
        _balance.Init(1, hideText: true);
        _balance.ImmediatelySetValue(before);
        // A given gain decides, even if it is 0. Only without one does an update compare the own
        // score with the last; a first showing without a gain counts as 0 and lights up nothing.
        var hasGained = (data.GainedFriendlyScore ?? (data.IsUpdate && _lastData is { } earlier ? data.FriendlyScore - earlier.FriendlyScore : 0)) > 0;
        _balance.LightsUpWhenFull = hasGained;
        _balance.AnimateToValue(GetBalance(data.FriendlyScore, data.EnemyScore));
        if (hasGained) _scores[0].Pop();
        // Replaced only now, because the start of the bar and the gain are worked out from the old
        // data, and before ShowBelow, which reads the new.
        _lastData = data;
        ShowBelow();
    }

    /// <summary>Shows the rewards of the war below the scores.</summary>
    public void EnableChestsView() => ShowBelow(chests: true);

    /// <summary>Shows below the scores how often all zones were destroyed.</summary>
    public void EnableWipeOutView() => ShowBelow(chests: false);

    /// <summary>
    /// Without _lastData a later update has nothing to compare with and starts like a first
    /// showing.
    /// </summary>
    public void Hide()
    {
        _lastData = null;
        _widgetPool?.ReturnAllTrackedInstances(this);
    }

    /// <summary>The part of the bar for the player's guild. Each side always has a visible part.</summary>
    internal static float GetBalance(int own, int enemy)
    {
        // At least 1 for each side prevents a division by zero: 0 to 0 gives 0.5. The result stays
        // between 0.1 and 0.9; 0 to 999 gives 1 / 1000 * 0.8 + 0.1, about 0.101. The sum is taken
        // in floats, so large scores can't overflow an int.
        float mine = Math.Max(1, own), theirs = Math.Max(1, enemy);
        return mine / (mine + theirs) * (1 - 2 * BarEdge) + BarEdge;
    }

    /// <summary>Keeps everything within a width. In less than the usual one the chests stand one below the other.</summary>
    public void Fit(float room)
    {
        // _width stays as it was at creation, so a later call with more room widens everything
        // again, but never beyond that.
        var width = MathF.Min(_width, room);
        Get<LayoutElement>()!.PreferredWidth = width;
        _guilds.Size(width, EmblemSize);
        for (var i = 0; i < 2; i++)
        {
            // The shift makes up for the change in width around the pivot. From 800 to 600 the
            // texts shrink from 272 to 172; with a pivot of 0.5 the left ones move by -50 and the
            // right ones by +50, so their outer edges stay put.
            foreach (var words in (ReadOnlySpan<RectTransform>)[_names[i].RectTransform, _scores[i].RectTransform])
            {
                // They stay beside their emblem, wherever their pivot is.
                words.AnchoredPosition += new Vector2((words.Pivot.X - i) * (HalfOf(width) - words.Rect.Width), 0);
                // Set after the shift, which needs the old width.
                words.SetSize(Axis.Horizontal, HalfOf(width));
            }
        }
        // The whole pill around the chest moves, with its words and its tap. _chestRow is the
        // vertical stack, and _prizes is the horizontal row inside it.
        foreach (var chest in _chests) chest.Transform.Parent!.SetParent(room < _width ? _chestRow.Transform : _prizes.Transform, false);
    }

    /// <summary>
    /// The texts begin 8 beyond the emblem, so 24 leaves 16 up to the middle. In a width of 800
    /// they are 272 wide and end at 384 of 400. Below a width of 256 this would be negative.
    /// </summary>
    private static float HalfOf(float width) => width / 2 - EmblemSize - 24;

    public static GuildWarsVsWidget Create(EngineObject parent, float width)
    {
        var all = Stack(parent, 8);
        all.SceneObject.Add<LayoutElement>().PreferredWidth = width;
        var it = all.SceneObject.Add<GuildWarsVsWidget>();
        var place = it._guilds = Shape.New<RectTransform>("Guilds", "", all).Size(width, EmblemSize);
        // The bar is inset by half an emblem at both ends, so that it reaches to the middle of
        // each emblem without a gap.
        it._balance = RectProgressBar.Create(place, Align.MiddleCenter, 0, 0, width, BarHeight).Stretch(EmblemSize / 2, BarAbove, EmblemSize / 2, BarAbove);
        // The enemy's colour fills the whole bar and comes first among its children, so the bar's
        // own fill lies over it and what remains uncovered is the enemy's part.
        Shape.New<Image>("Enemy", "bar.fill.enemy", it._balance).Stretch(3, 3, 3, 3).Transform.SiblingIndex = 0;
        Shape.New<RectTransform>("Scores", "", place).Stretch(EmblemSize, BarAbove, EmblemSize, BarAbove).Tap(() => it._lastData?.HandleOnProgressBarClicked?.Invoke(it._balance.Transform));
        it._emblemTemplate = PoolableWidget.CreateTemplate<GuildEmblemWidget>(it, EmblemSize, EmblemSize);
        var row = Row(all, 12);
        (it._below, it._width, row.ChildAlignment) = (row.SceneObject, width, Align.MiddleCenter);
        it._tokens[0] = Token(row);
        var prizes = Stack(row, 8).Grow();
        (prizes.ExpandWidth, prizes.ChildAlignment, it._chestRow) = (false, Align.MiddleCenter, prizes.SceneObject);
        var chests = it._prizes = Row(prizes, 30);
        for (var i = 0; i < 2; i++)
        {
            var left = i == 0;
            // The sign mirrors the horizontal offsets, so both sides share the code below.
            var (side, sign) = left ? (Align.MiddleLeft, 1) : (Align.MiddleRight, -1);
            var half = HalfOf(width);
            it._names[i] = Text("", "body", place, side, sign * (EmblemSize + 8), (BarHeight - NameHeight) / 2 - 4, half, NameHeight, side).Rim();
            it._scores[i] = Text("", "heading", place, side, sign * (EmblemSize + 8), -NameHeight / 2 + 2, half, BarHeight - NameHeight, side).Rim().NameAtRest("UI/Survival_BES_Score");
            // The explanation already on the label is kept as the fallback: a tap on a score calls
            // the caller's handler if there is one, as a tap on the bar does, and otherwise
            // explains the score.
            var name = it._scores[i].Get<Explanation>()!.Show;
            it._scores[i].Tell(() =>
            {
                if (it._lastData?.HandleOnProgressBarClicked is { } explain) explain(it._balance.Transform);
                else name();
            });
            // A long guild name or score may shrink to 18, but doesn't grow beyond the size of its
            // style.
            foreach (var label in (ReadOnlySpan<TextLabel>)[it._names[i], it._scores[i]]) (label.MinSize, label.MaxSize) = (18, label.FontSize);
            it._emblems[i] = Slot("Emblem", place, side, 0, 0, EmblemSize, EmblemSize);
            var prize = Row(chests, 8, "pill");
            prize.Padding = new(16, 10, 2, 2);
            Text(left ? "UI/GuildWars_Standing_Ahead" : "UI/GuildWars_Standing_Behind", "body", prize);
            it._chests[i] = Picture(null, prize, Align.MiddleCenter, 0, 0, ChestSize, ChestSize).Flow();
            // The pills are built once, so the handler is looked up at the tap and not bound here.
            prize.Tap(() => (left ? it._lastData?.HandleOnWinChestClicked : it._lastData?.HandleOnLossChestClicked)?.Invoke())
                .NameAtRest(left ? "UI/GuildWars_Standing_Ahead" : "UI/GuildWars_Standing_Behind", "UI/GuildWars_Standing_Text");
        }
        var wipeOuts = Row(row, 30).Grow();
        wipeOuts.ChildAlignment = Align.MiddleCenter;
        it._wipeOutRow = wipeOuts.SceneObject;
        for (var i = 0; i < 2; i++)
        {
            var pill = Row(wipeOuts, 8, "pill");
            pill.Padding = new(14, 18, 4, 4);
            Sign("bolt", i == 0 ? "own+35" : "enemy+30", pill, 38);
            it._wipeOuts[i] = Text("", "number", pill);
            pill.Explain("UI/GuildWars_WipeOuts_Title", "UI/GuildWars_WipeOuts_Text");
        }
        // Added last, so that the enemy's attacks stand at the right end, with the chests or
        // wipe-outs between both sides.
        it._tokens[1] = Token(row);
        // Without data this switches off the whole lower row until the first Show.
        it.ShowBelow();
        return it;

        // Returns the label directly inside the pill; ShowBelow reaches the pill as the label's
        // parent to show or hide it.
        static TextLabel Token(EngineObject parent)
        {
            var pill = Row(parent, 8, "pill");
            pill.Padding = new(12, 16, 6, 6);
            Sign(RewardWidget.SignOf(ResourceType.guildWarToken), pill, 34);
            pill.Explain("UI/GuildWars_Tokens_Title", "UI/GuildWars_Tokens_Guild");
            return Text("", "number", pill);
        }
    }

    private void ShowBelow(bool chests)
    {
        _showChests = chests;
        ShowBelow();
    }

    private void ShowBelow()
    {
        var data = _lastData;
        // One known chest is enough for the row, and likewise one known count for the wipe-outs
        // below.
        _chestRow.SetActive(_showChests && (data?.WinChestType ?? data?.LossChestType) != null);
        _wipeOutRow.SetActive(!_showChests && (data?.FriendlyWipeOuts ?? data?.EnemyWipeOuts) != null);
        for (var i = 0; i < 2; i++)
        {
            var isOwn = i == 0;
            var tokens = isOwn ? data?.FriendlyTotalTokens : data?.EnemyTotalTokens;
            // The attacks left belong to the view with the chests, and an unknown number hides its
            // pill instead of showing the 0 written below.
            _tokens[i].Transform.Parent!.SceneObject.SetActive(_showChests && tokens != null);
            _tokens[i].Text = Numbers.Write(tokens ?? 0);
            _wipeOuts[i].Text = Numbers.Write((isOwn ? data?.FriendlyWipeOuts : data?.EnemyWipeOuts) ?? 0);
            _chests[i].ShowChestImage(isOwn ? data?.WinChestType : data?.LossChestType);
            // The chest that the player would get now is highlighted.
            var isLit = isOwn == (data?.HighlightWinChest == true);
            // Just one chest is lit: the first if HighlightWinChest is set, otherwise the second,
            // so a tie reported as not ahead lights the second.
            _chests[i].Color = isLit ? Color.White : new(0.5f, 0.54f, 0.68f);
            _chests[i].Transform.Parent!.Style(isLit ? "pill.legendary" : "pill");
        }
        // ActiveSelf asks for each part's own switch, so the answer holds even while _below itself
        // is off.
        _below.SetActive(_chestRow.ActiveSelf || _wipeOutRow.ActiveSelf || Array.Exists(_tokens, it => it.Transform.Parent!.SceneObject.ActiveSelf));
    }
}

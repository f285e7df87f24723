/*
 * Builds the head of the campaign map once in Create and fills it again with each Show, reading
 * the progress from the campaign and changing nothing in it. Taps leave through the callbacks
 * given to Create. Show lays out the portraits and the bar from the same positions, so the two
 * must be changed together. ShowTurns sets the arrows separately, and LerpBossPortraitScale
 * resizes the portraits between two calls of Show.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The name of a campaign, its enemies and the bosses of its parts, on a bar that shows the player's progress.</summary>
public sealed class ChapterProgressWidget : Behaviour
{
    private const float Width = 1032, Height = 268, MostWidth = 650, Step = 140;

    /// <summary>The length of the bar before the first boss, and how much of it is hidden behind a portrait.</summary>
    private const float Start = 110, Behind = 44;

    /// <summary>
    /// Grows to the largest number of parts shown so far. Portraits that a shorter campaign doesn't
    /// need are hidden and used again later.
    /// </summary>
    private readonly List<BossPortrait> _portraits = [];
    private Action<int, SceneObject> _onPartTapped = null!;
    private TextLabel _title = null!, _part = null!, _faction = null!;
    private Image _factionSign = null!;
    private Button _previous = null!, _next = null!, _previousCampaign = null!, _nextCampaign = null!;
    private CountDot _newsBefore = null!, _newsBehind = null!;
    private RectTransform _bar = null!, _portraitPlace = null!;
    private Image _fill = null!;

    /// <param name="onPage">Called with -1 or 1, like <paramref name="onCampaign"/>.</param>
    public static ChapterProgressWidget Create(EngineObject parent, Action<int, SceneObject> onPartTapped, Action<int> onPage, Action<int> onCampaign, Action onTitleTapped, Action<SceneObject> onBossTapped,
        Action<SceneObject> onFactionTapped)
    {
        var whole = Shape.New<RectTransform>("Chapter", "", parent).Size(0, Height);
        var head = At(Shape.New<RectTransform>("Middle", "", whole), Align.UpperCenter, 0, 0, Width, Height);
        // The widget sits on the inner object of fixed width, not on the outer one, so moving or
        // hiding the widget's object leaves the outer one in place.
        var it = head.SceneObject.Add<ChapterProgressWidget>();
        it._onPartTapped = onPartTapped;
        it._title = Text("", "display", head, Align.UpperCenter, 0, 2, 800, 100, Align.MiddleCenter).Rim(5).Tap(onTitleTapped);
        (it._title.MinSize, it._title.MaxSize) = (40, it._title.FontSize);
        var words = At(Row(head, 12), Align.UpperCenter, 0, -90, 800, 44);
        words.ChildAlignment = Align.MiddleCenter;
        // The sign is looked up at the tap, because the field is still empty while this line runs.
        // A tap on the faction's name passes the sign as well, so both lead to the same place.
        it._factionSign = Sign("flag", "white", words, 40).Tap(() => onFactionTapped(it._factionSign.SceneObject));
        it._faction = Text("", "body", words).Rim().Tap(() => onFactionTapped(it._factionSign.SceneObject));
        it._part = Text("", "body", words).Rim().In("gold+30");
        it._part.Tap(() => onBossTapped(it._part.SceneObject));
        // Each pair of arrows stands beside what it changes: the campaign's name, or the bosses of its parts.
        it._previousCampaign = Turn("left", Align.UpperLeft, 0, -26, 92, () => onCampaign(-1), "map").NameAtRest("UI/CampaignScreen_PreviousCampaign");
        it._nextCampaign = Turn("right", Align.UpperRight, 0, -26, 92, () => onCampaign(1), "map").NameAtRest("UI/CampaignScreen_NextCampaign");
        (it._newsBefore, it._newsBehind) = (CountDot.On(it._previousCampaign, 8, 8), CountDot.On(it._nextCampaign, 8, 8));
        it._previous = Turn("left", Align.UpperLeft, 110, -150, 76, () => onPage(-1)).NameAtRest("UI/CampaignScreen_PreviousPart");
        it._next = Turn("right", Align.UpperRight, -110, -150, 76, () => onPage(1)).NameAtRest("UI/CampaignScreen_NextPart");
        // The width of 0 is a start value; Show sets width and position from the number of parts.
        it._bar = Panel("bar", head, Align.UpperCenter, 0, -192, 0, 14).RectTransform;
        it._fill = Shape.New<Image>("Fill", "bar.fill.gold", it._bar).Stretch(2, 2, 2, 2);
        // Lies 7 below the top of the bar, which is half of its height of 14, so the portraits are
        // centred on the bar.
        it._portraitPlace = At(Shape.New<RectTransform>("Portraits", "", head), Align.UpperCenter, 0, -199, 0, 0);
        return it;

        // The arrows to another campaign look different from those to another part of this one.
        Button Turn(string sign, Align corner, float x, float y, float size, Action onTap, string? to = null)
        {
            // With a second sign the button is a quarter wider: a size of 92 gives 115 by 88. The
            // arrow then moves about 29 towards its own side and the second sign about 18 to the
            // other.
            var button = At(Shape.New<Button>(sign, "button.icon", head), corner, x, y, to == null ? size : size * 1.25f, size - 4).Tap(onTap);
            var side = to == null ? 0 : sign == "left" ? -size * 0.32f : size * 0.32f;
            Sign(sign, "text", button, Align.MiddleCenter, side, 2, size * (to == null ? 0.65f : 0.5f));
            if (to != null) Sign(to, "gold", button, Align.MiddleCenter, -side * 0.6f, 2, size * 0.6f);
            return button;
        }
    }

    /// <param name="boss">The boss at the end; null while players may not know it yet.</param>
    public void Show(ICampaignProgression campaign, int part, string? boss, IImprovementCalculator improvements)
    {
        var isLocked = campaign.IsLocked();
        _title.Say(KalnLocalization.Ui.CampaignTitleTerm(campaign.CampaignId, campaign.CampaignType));
        // A locked campaign shows that it is locked even if the boss is unknown, and this text
        // takes precedence over the boss's name.
        _part.SceneObject.SetActive(isLocked || boss != null);
        if (isLocked) _part.Say("UI/CampaignScreen_Locked");
        else if (boss != null) _part.Say("UI/CampaignScreen_Part", ("PART", part + 1), ("BOSS_NAME", KalnLocalization.Units.UnitShortNameTerm(boss)));
        var faction = campaign.GetFactionId(part);
        foreach (var it in (ReadOnlySpan<Component>)[_factionSign, _faction]) it.SceneObject.SetActive(faction != null);
        _factionSign.Sprite = KalnVisuals.FactionSprite(faction);
        if (faction != null) _faction.Say(KalnLocalization.Units.FactionNameTerm(faction));

        var parts = campaign.Parts;
        while (_portraits.Count < parts) _portraits.Add(BossPortrait.Create(_portraitPlace, _onPartTapped));
        // The portraits are centred, and the bar begins before the first one.
        var step = parts < 2 ? 0 : MathF.Min(Step, (MostWidth - 2 * Start) / (parts - 1));
        // The cap keeps the index within the campaign after its last victory, so that the division
        // below doesn't lead to a part behind the last one.
        var reached = isLocked ? 0 : campaign.GetLastLocationIndexReached(capToMaxLocationIndex: true);
        for (var i = 0; i < _portraits.Count; i++)
        {
            _portraits[i].SceneObject.SetActive(i < parts);
            if (i >= parts) continue;
            _portraits[i].RectTransform.AnchoredPosition = new(At(i), 0);
            // The boss is the last battle of a part: with 15 levels per part, the first boss is at
            // location 14.
            var isBeaten = campaign.HasWonLocation((i + 1) * campaign.LevelsPerPart - 1);
            // The boss's picture comes from the campaign and not from the parameter, which serves
            // the text alone. The whole division gives the part reached: location 20 of 15 per
            // part is part 1, so portraits from part 2 on are dimmed.
            _portraits[i].Show(i, campaign.GetBossId(i), isBeaten, isFinished: !isLocked && campaign.AreAllStarChestsClaimedForPart(i), isAhead: isLocked || i > reached / campaign.LevelsPerPart, isChosen: i == part,
                improvements.GetForCampaign(campaign.CampaignType, campaign.CampaignId, i));
        }
        // The bar ends at the middle of the last portrait. With 5 parts the step is 430 / 4 =
        // 107.5, the portraits stand from -215 to 215, and the bar starts at -325 with a width of
        // 540.
        var (start, width, (at, battle)) = (At(0) - Start, Start + step * (parts - 1), Math.DivRem(reached, campaign.LevelsPerPart));
        (_bar.SizeDelta, _bar.AnchoredPosition) = (new(width, 14), new(start + width / 2, _bar.AnchoredPosition.Y));
        // Leaves out the stretches behind the two portraits, where progress couldn't be seen. A
        // normal portrait with its frame reaches 42 from its middle, just less than the 44 left
        // out.
        var (from, to) = (at == 0 ? start : At(at - 1) + Behind, At(at) - Behind);
        // At the boss's battle the bar reaches the middle of the portrait. Otherwise, with 5 parts
        // of 15 levels and location 20, it runs from -171 towards -151.5 and stops after 5 of 15
        // steps at -164.5, which fills about 0.3 of the bar.
        var end = battle == campaign.LevelsPerPart - 1 ? At(at) : from + (to - from) * battle / campaign.LevelsPerPart;
        _fill.RectTransform.AnchorMax = new(isLocked ? 0 : (end - start) / width, 1);

        // Hides the layout helper of the same name within Show. The division by 2f keeps halves,
        // so an even number of portraits is centred too.
        float At(int part) => (part - (parts - 1) / 2f) * step;
    }

    /// <summary>Scales the portraits while the player swipes from one part to another.</summary>
    /// <param name="position">The position in parts, counted from 0, with fractions between two parts.</param>
    public void LerpBossPortraitScale(float position)
    {
        // At position 1.25, part 1 gets 0.75, part 2 gets 0.25 and the others 0, so one portrait
        // shrinks as its neighbour grows.
        foreach (var (i, portrait) in _portraits.Index()) portrait.SetHighlightFactor(Math.Max(0, 1 - MathF.Abs(position - i)));
    }

    /// <param name="newsBefore">The number of things to collect in the previous campaigns; newsBehind is that for the following ones.</param>
    public void ShowTurns(bool hasPrevious, bool hasNext, bool hasPreviousCampaign, bool hasNextCampaign, int newsBefore, int newsBehind)
    {
        _newsBefore.Show(newsBefore);
        _newsBehind.Show(newsBehind);
        _previous.SceneObject.SetActive(hasPrevious);
        _next.SceneObject.SetActive(hasNext);
        _previousCampaign.SceneObject.SetActive(hasPreviousCampaign);
        _nextCampaign.SceneObject.SetActive(hasNextCampaign);
    }
}

/// <summary>The boss at the end of a part.</summary>
public sealed class BossPortrait : Behaviour
{
    private const float NormalSize = 76, HighlightedSize = 104;

    private Image _portrait = null!, _frame = null!, _checkMark = null!, _starsMark = null!;
    private ImprovementWidget _dot = null!;
    private int _part;

    public static BossPortrait Create(EngineObject parent, Action<int, SceneObject> onTap)
    {
        var portrait = Picture(null, parent, Align.MiddleCenter, 0, 0, NormalSize, NormalSize);
        var it = portrait.SceneObject.Add<BossPortrait>();
        (it._portrait, it._frame) = (portrait, Shape.New<Image>("Frame", "frame", portrait).Stretch(-4, -4, -4, -4));
        it._frame.RaycastTarget = false;
        it._checkMark = Sign("check", "green+20", portrait, Align.LowerRight, 10, -10, 42);
        it._starsMark = Sign("star", "gold", portrait, Align.LowerLeft, -10, -10, 42);
        it._dot = ImprovementWidget.SetUp(portrait, null, showNumber: false);
        // The part is read at the tap, since a portrait is created without one and may get another
        // in a later Show.
        portrait.Tap(() => onTap(it._part, portrait.SceneObject));
        return it;
    }

    public void Show(int part, string? bossId, bool isBeaten, bool isFinished, bool isAhead, bool isChosen, ImprovementState improvements)
    {
        _part = part;
        _portrait.Sprite = bossId == null ? null : PortraitArt.Get(UnitArt.Look(bossId), 256);
        _portrait.Color = isAhead ? new(0.42f, 0.45f, 0.6f) : Color.White;
        // Ends a scale left between two sizes by a swipe: the chosen portrait gets its full size
        // and the others the normal one.
        SetHighlightFactor(isChosen ? 1 : 0);
        _frame.Style(isChosen ? "frame.highlight" : "frame");
        _checkMark.SceneObject.SetActive(isBeaten);
        _starsMark.SceneObject.SetActive(isFinished);
        _dot.SetState(improvements);
    }

    /// <param name="factor">From 0 to 1, for the chosen part.</param>
    public void SetHighlightFactor(float factor) => _portrait.RectTransform.SizeDelta = new(NormalSize + (HighlightedSize - NormalSize) * factor);
}

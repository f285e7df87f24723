using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// The heroes of the battle, which stand above the results in an upright window and beside them in a wide one.
public abstract partial class EndScreen
{
    private const float Edge = 24, HeadlineHeight = 230, LeastStage = 560;

    private PageStage _stage = null!;
    private RectTransform _head = null!;
    private VerticalLayout _words = null!;
    private bool _isOpening, _isLost;

    /// <summary>The screen covers the battle completely, so no picture of the board is needed behind it.</summary>
    public override OverlayType GetOverlayType() => OverlayType.Opaque;

    /// <summary>Shows the heroes in a light that fits the result.</summary>
    /// <param name="stars">The number of stars. For numbers without a jingle of their own only the music plays.</param>
    protected void Conclude(bool isWon, IEnumerable<UnitEndResult> heroes, int stars = CampaignProgression.MAX_STARS)
    {
        List<UnitEndResult> shown = [.. heroes.OrderBy(hero => hero.IsDead).Take(PageStage.MostHeroes)];
        _isLost = !isWon;
        _stage.Show([.. shown.Select(hero => (hero.UnitId, hero.IsDead))], isWon ? Palette.Gold : Palette.Enemy);
        if (isWon) _stage.Cheer();
        var sounds = SoundPlayer.Instance;
        sounds?.StopPlaying(SoundCategory.Ambience);
        if (isWon)
        {
            sounds?.PlayWinJingle(stars);
            sounds?.PlayWinMusic();
        }
        else
        {
            sounds?.StopPlaying(SoundCategory.Music);
            sounds?.PlayLoseJingle();
        }
    }

    protected override void EnableRenderingInternal()
    {
        _stage.SceneObject.SetActive(true);
        _isOpening = true;
    }

    protected override void DisableRenderingInternal() => _stage.SceneObject.SetActive(false);

    protected override void OnDestroyed()
    {
        if (_stage != null) Destroy(_stage.SceneObject);
    }

    private void BuildStage(Component content)
    {
        _head = Shape.New<RectTransform>("Head", "", content);
        // The headline and the stars must not cover the heroes' faces.
        _stage = PageStage.Hall(Shape.New<RectTransform>("Seen", "", _head).Stretch(0, 0, 0, HeadlineHeight), isApart: true);
        (_stage.Follows, _words) = (true, Stack(_head, -6));
        (_words.ChildAlignment, _words.ExpandWidth) = (Align.UpperCenter, false);
        _words.Stretch();
        ContentLayoutGroup = Stack(content, 18, "sheet");
        (ContentLayoutGroup.Padding, ContentLayoutGroup.ChildAlignment, ContentLayoutGroup.ExpandWidth) = (new Edges(12, 12, Edge, Edge), Align.UpperCenter, false);
        At(ContentLayoutGroup, Align.LowerCenter, 0, Edge, Width, 0);
    }

    /// <summary>Makes room for the heroes when there are many portraits or rewards.</summary>
    protected override void OnLateFrame()
    {
        var (size, isWide, sheet) = (RectTransform.Rect.Size, PageLayout.IsWide, ContentLayoutGroup.RectTransform);
        var height = Layout.Preferred(sheet, Axis.Vertical);
        var scale = MathF.Min(1, (size.Y - 2 * Edge - (isWide ? 0 : LeastStage)) / MathF.Max(1, height));
        At(sheet, isWide ? Align.LowerRight : Align.LowerCenter, isWide ? -Edge : 0, Edge, Width, height);
        sheet.LocalScale = new(scale);
        _head.Stretch(0, isWide ? Edge : height * scale + Edge, isWide ? Width * scale + Edge : 0, Edge);
        // The signs at its ends must neither leave the window nor lie behind the results.
        if (_headline?.Get<LayoutElement>() is { } headline) headline.MinWidth = headline.PreferredWidth = MathF.Min(Width, _head.Rect.Width);
        // After the opening the picture moves smoothly to a new place.
        if (_isOpening) _stage.Fit();
        _isOpening = false;
    }
}

using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// Upright, those who fought stand above what the battle brought; in a wide window beside it.
public abstract partial class EndScreen
{
    private const float Edge = 24, HeadlineHeight = 230, LeastStage = 560;

    private PageStage _stage = null!;
    private RectTransform _head = null!;
    private VerticalLayout _words = null!;
    private bool _isOpening, _isLost;

    /// <summary>No result stands between the player and the battle any more, so it needs no picture of the board.</summary>
    public override OverlayType GetOverlayType() => OverlayType.Opaque;

    /// <summary>Those who fought come together in the light of what came of it.</summary>
    /// <param name="stars">Any number that has no jingle of its own is celebrated by the music alone.</param>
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
        // Words and stars cover nobody's face.
        _stage = PageStage.Hall(Shape.New<RectTransform>("Seen", "", _head).Stretch(0, 0, 0, HeadlineHeight), isApart: true);
        (_stage.Follows, _words) = (true, Stack(_head, -6));
        (_words.ChildAlignment, _words.ExpandWidth) = (Align.UpperCenter, false);
        _words.Stretch();
        ContentLayoutGroup = Stack(content, 18, "sheet");
        (ContentLayoutGroup.Padding, ContentLayoutGroup.ChildAlignment, ContentLayoutGroup.ExpandWidth) = (new Edges(12, 12, Edge, Edge), Align.UpperCenter, false);
        At(ContentLayoutGroup, Align.LowerCenter, 0, Edge, Width, 0);
    }

    /// <summary>Many heroes, or much that was won, must leave nobody without a place.</summary>
    protected override void OnLateFrame()
    {
        var (size, isWide, sheet) = (RectTransform.Rect.Size, PageLayout.IsWide, ContentLayoutGroup.RectTransform);
        var height = Layout.Preferred(sheet, Axis.Vertical);
        var scale = MathF.Min(1, (size.Y - 2 * Edge - (isWide ? 0 : LeastStage)) / MathF.Max(1, height));
        At(sheet, isWide ? Align.LowerRight : Align.LowerCenter, isWide ? -Edge : 0, Edge, Width, height);
        sheet.LocalScale = new(scale);
        _head.Stretch(0, isWide ? Edge : height * scale + Edge, isWide ? Width * scale + Edge : 0, Edge);
        // From then on the picture glides after its place.
        if (_isOpening) _stage.Fit();
        _isOpening = false;
    }
}

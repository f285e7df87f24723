/*
 * Draws news posts in two sizes: a row for the list, and a large cover for the post at the top of
 * the news page. Each builds its parts once, in Build or Create, and Show then fills the same
 * parts for one post after another. Show therefore has to set or hide each part that depends on
 * the post, or something of the previous one would remain. The answer of NewsPicture.Show decides
 * whether a row hides its picture and whether the cover falls back to a scroll.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A post in the list, with its picture, title and date.</summary>
public sealed class DoduvAdoPostWidget : PoolableWidget
{
    private const float PictureWidth = 210, PictureHeight = 164;

    private Image _picture = null!, _new = null!;
    private TextLabel _title = null!, _description = null!;
    private Localize _date = null!;
    private Action _open = null!;

    /// <param name="folder">The folder with the post's files; null when it has none.</param>
    public void Show(BlogPost post, string? folder, bool isNew, Action<string> onTapped)
    {
        _open = () => onTapped(post.entryId);
        _picture.SceneObject.SetActive(NewsPicture.Show(_picture, post.mainImageFileName, folder, PictureWidth, PictureHeight, isSmall: true, MemoryGameConfigToggles.doduvAdoPostWidgetDestroyTextures));
        _title.Say(post.title ?? "");
        _description.Say(post.description ?? "");
        KalnLocalization.DoduvAdo.Post_Date(_date, post.PublishDateParsed);
        _new.SceneObject.SetActive(isNew);
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _picture = NewsPicture.Place(this, PictureWidth, PictureHeight);
        var words = Stack(this, 6).Grow();
        _title = Text("", "heading", words);
        _description = Text("", "body", words).In("text-20");
        _date = Text("", "caption", words).SceneObject.Add<Localize>();
        Sign("right", "muted", this, 46);
        _new = Dot(this, "!", Align.UpperLeft, 4, -2);
        // Reads the field when tapped. Passing _open itself would bind its value from the time of
        // Build, and a reused row would not open the post it shows now.
        this.Tap(() => _open());
    }
}

/// <summary>The latest post, which is shown large at the top.</summary>
internal sealed class NewsCover : Behaviour
{
    private const float Height = 520, WideHeight = 720, Inset = 28;

    private Image _picture = null!, _new = null!;
    private LayoutElement _size = null!;
    private (string? Source, string? Folder) _shown;
    /// <summary>
    /// The size the picture was last drawn for; zero forces the next Draw.
    /// </summary>
    private Vector2 _drawn;
    private TextLabel _title = null!, _description = null!;
    private Localize _date = null!;
    private SceneObject _pill = null!;

    public string? EntryId { get; private set; }

    public static NewsCover Create(EngineObject parent)
    {
        var card = Shape.New<RectTransform>("Cover", "", parent);
        var it = card.SceneObject.Add<NewsCover>();
        it._size = card.SceneObject.Add<LayoutElement>();
        it._picture = Shape.New<Image>("Picture", "tile", card).Stretch();
        Shade("down", "ink/90", card, 5, 5, 5, Height * 0.5f);
        var words = Stack(card, 4).Stretch(Inset, 18, Inset, 0);
        words.ChildAlignment = Align.LowerLeft;
        it._title = Text("", "title", words).Rim(4);
        it._description = Text("", "body", words).Rim();
        var date = At(Row(card, 8, "pill"), Align.UpperLeft, 18, -18, 200, 52);
        (date.Padding, date.SceneObject.Add<FitContent>().Width) = (new(14, 16, 4, 4), true);
        Sign("calendar", "gold", date, 34);
        (it._pill, it._date) = (date.SceneObject, Text("", "caption", date).In("text").SceneObject.Add<Localize>());
        it._new = Dot(card, "!");
        return it;
    }

    public void Show(BlogPost post, string? folder, bool isNew)
    {
        EntryId = post.entryId;
        (_shown, _drawn) = ((post.mainImageFileName, folder), default);
        // Without the reset of _drawn above, a new post at an unchanged size would keep the old
        // picture. If the card has no size yet, Draw returns early and OnRectChanged draws later.
        Draw();
        _title.Say(post.title ?? "");
        _description.Say(post.description ?? "");
        // Headlines are shown as posts without a date, so the whole pill goes.
        _pill.SetActive(post.publishDate != null);
        if (post.publishDate != null) KalnLocalization.DoduvAdo.Post_Date(_date, post.PublishDateParsed);
        _new.SceneObject.SetActive(isNew);
    }

    /// <summary>The picture is drawn again, as its size depends on the window.</summary>
    protected override void OnRectChanged() => Draw();

    private void Draw()
    {
        // The size can change while Create is still adding parts.
        if (_size == null) return;
        _size.PreferredHeight = PageLayout.IsWide ? WideHeight : Height;
        var size = RectTransform.Rect.Size;
        // Setting the height can change the rect and lead back here, and the comparison with
        // _drawn ends that.
        if (size.X <= 0 || size == _drawn) return;
        _drawn = size;
        if (!NewsPicture.Show(_picture, _shown.Source, _shown.Folder, size.X, size.Y)) NewsPicture.Show(_picture, "thing:scroll", null, size.X, size.Y);
    }
}

using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows a HTML page in a scrolling list. It runs no scripts and loads nothing from the internet; links are left to its owner.</summary>
public sealed class WebViewContainer : Behaviour
{
    private const float PictureHeight = 300, Mark = 46;

    private RectTransform _content = null!;
    private ScrollRect _scroll = null!;
    private Func<string?>? _read;
    private string? _folder, _html;
    private string _language = "";

    /// <summary>Called with the address of a tapped link, or with the name of a place after <see cref="HtmlReader.Game"/>.</summary>
    public event Action<string>? OnUrlClicked;

    public static WebViewContainer Create(EngineObject parent)
    {
        var sheet = Stack(parent, 0, "sheet").Grow();
        var it = sheet.SceneObject.Add<WebViewContainer>();
        var scroll = Scroll(sheet);
        it._scroll = scroll.GetInParents<ScrollRect>(true)!;
        var page = Stack(scroll, 20);
        page.Padding = new(10, 10, 6, 30);
        it._content = page.RectTransform;
        return it;
    }

    /// <param name="read">Reads the page as HTML. It is called again when the language changes.</param>
    /// <param name="folder">The folder with the page's pictures.</param>
    /// <param name="name">The name of the page in the log.</param>
    /// <returns>False when there is no page to show.</returns>
    public bool Load(Func<string?> read, string? folder, string? name)
    {
        // The same page stays at its scroll position.
        if (_html != null && _folder == folder && read() == _html) return true;
        (_read, _folder) = (read, folder);
        Log($"Load web view local: {folder}/{name}");
        _scroll.ScrollToTop();
        return Build(Terms.Language);
    }

    /// <summary>Closes the page. When it is opened again it begins at its top.</summary>
    public void Close()
    {
        if (_html != null) Log("Close");
        _html = null;
    }

    private static void Log(string message) => KalnCore.QMLogger.LogDebug("[WebViewContainer] " + message);

    private void Follow(string address)
    {
        Log($"scheme match found: {address}");
        OnUrlClicked?.Invoke(address);
    }

    private bool Build(string language)
    {
        _language = language;
        foreach (var child in _content) DestroyNow(child.SceneObject);
        _html = _read?.Invoke();
        var blocks = _html != null ? HtmlReader.Read(_html) : [];
        foreach (var block in blocks)
            switch (block)
            {
                case HtmlHeading heading: Words(heading.Text, heading.Level <= 2 ? "heading" : "body", _content).In(heading.Level <= 2 ? "text" : "gold").Wrap = true; break;
                case HtmlParagraph paragraph: Words(paragraph.Text, "body", _content).In("text-12"); break;
                case HtmlItem item: Add(item); break;
                case HtmlLink link: Act(link.Text, "button.info", _content, () => Follow(link.Address), link.Address.StartsWith(HtmlReader.Game, StringComparison.Ordinal) ? "" : "link"); break;
                case HtmlPicture picture: Add(picture); break;
            }
        return blocks.Count > 0;
    }

    private void Add(HtmlItem item)
    {
        var row = Row(_content, 14);
        (row.Padding, row.ChildAlignment) = (new(Mark * (item.Depth - 1), 0, 0, 0), Align.UpperLeft);
        if (item.Number > 0) Text($"{item.Number}", "number", row).In("gold");
        else
        {
            var mark = Shape.New<RectTransform>("Mark", "", row);
            var size = mark.SceneObject.Add<LayoutElement>();
            (size.PreferredWidth, size.PreferredHeight) = (22, 40);
            Sign("dot", "gold", mark, Align.MiddleCenter, 0, 0, 22);
        }
        Words(item.Text, "body", row).In("text-12").Grow();
    }

    private void Add(HtmlPicture picture)
    {
        var place = NewsPicture.Place(_content, 0, PictureHeight);
        if (!NewsPicture.Show(place, picture.Source, _folder, PageLayout.Width - 80, PictureHeight)) DestroyNow(place.SceneObject);
    }

    /// <summary>A label for text of the page, which contains no terms.</summary>
    private TextLabel Words(string text, string style, EngineObject parent)
    {
        var label = Shape.New<TextLabel>("Words", style, parent);
        label.Text = text;
        ClickableTextLinks.On(label).OnUrlClicked = Follow;
        return label;
    }

    protected override void OnEnabled()
    {
        Log("Show web view");
        Terms.LanguageSwitched += Refresh;
        if (_read != null && _language != Terms.Language) Build(Terms.Language);
    }

    protected override void OnDisabled()
    {
        Log("Hide web view");
        Terms.LanguageSwitched -= Refresh;
    }

    private void Refresh(string language) => Build(language);
}

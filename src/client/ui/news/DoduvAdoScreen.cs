/*
 * Shows the news page either as a list or as a single text. _openPost and _headline decide which:
 * when both are null it is the list. OpenAt sets them when the page is entered from elsewhere and
 * Open when the player moves within it, and Fill derives from them what is visible. Init has to
 * run first, as OpenAt, Show and Build use the news manager. From Show until it is hidden or
 * destroyed, the page listens for updates of the news and refreshes itself.
 */
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Player is read when the callback runs, not when this property is first read, so it has to be
    /// set by then.
    /// </summary>
    public IMenu<DoduvAdoScreen> doduvAdoScreen => field ??= navigation.CreateMenu<DoduvAdoScreen>(it => it.Init(Player.NewsfeedManager, Player.NewsfeedProgression));
}

/// <summary>The news page: the latest post large with the others below it, or the text of a single post.</summary>
[Route(ScreenType.DoduvAdo)]
public sealed class DoduvAdoScreen : PageScreen, IOpensAt<DoduvAdoPlace>
{
    /// <summary>
    /// The posts that were unseen when the page was entered. Fill marks posts as seen at once, so
    /// asking the progression again at the next refresh would lose their marks.
    /// </summary>
    private readonly HashSet<string> _new = [];
    private INewsfeedManager _newsfeedManager = null!;
    private INewsfeedProgression _newsfeedProgression = null!;
    private NewsCover _cover = null!;
    private Button _read = null!, _type = null!;
    private SceneObject _list = null!, _nothing = null!, _gone = null!;
    private WidgetList<DoduvAdoPostWidget> _posts = null!;
    private WebViewContainer _post = null!;
    private string? _openPost;
    private HeadlineDTO? _headline;
    /// <summary>
    /// True only for a post opened from the list; the back button then returns there instead of
    /// leaving the page.
    /// </summary>
    private bool _goToListViewOnBackButton;

    protected override string Title => "UI/Home_News";

    public void Init(INewsfeedManager newsfeedManager, INewsfeedProgression newsfeedProgression) => (_newsfeedManager, _newsfeedProgression) = (newsfeedManager, newsfeedProgression);

    /// <summary>
    /// An entry id wins over a headline, so at most one of the two is set. Posts that arrive while
    /// the page is open get no mark, as _new is filled only here.
    /// </summary>
    public void OpenAt(DoduvAdoPlace place)
    {
        (_openPost, _headline, _goToListViewOnBackButton) = (place.EntryId, place.EntryId == null ? place.Headline : null, false);
        _new.Clear();
        foreach (var post in _newsfeedManager.GetBlogPosts())
            if (_newsfeedProgression.CountSeenPosts([post.entryId]) == 0) _new.Add(post.entryId);
        if (_openPost != null) Track(_openPost, isFromHomeScreen: true);
    }

    public override void Show()
    {
        // Removing the handler first keeps a repeated Show from subscribing twice; removing one
        // that is not there does nothing.
        _newsfeedManager.OnNewsfeedUpdated -= RefreshWhileOpen;
        _newsfeedManager.OnNewsfeedUpdated += RefreshWhileOpen;
        _list.GetInChildren<ScrollRect>(inactive: true)[0].ScrollToTop();
        base.Show();
    }

    public override void HandleOnBackButtonPressed()
    {
        if (_goToListViewOnBackButton) Open(null);
        else base.HandleOnBackButtonPressed();
    }

    /// <summary>
    /// Has to agree with HandleOnBackButtonPressed: the page stays registered when the press only
    /// leads back to the list.
    /// </summary>
    public override bool WouldUnregisterFromManagerIfBackButtonWerePressed() => !_goToListViewOnBackButton;

    protected override void Build()
    {
        _cover = NewsCover.Create(Head);
        _read = Act("UI/News_Read", "button.primary", Head, () => Open(_cover.EntryId)).Main();
        var list = Stack(Body).Grow();
        Text("UI/News_Earlier", "heading", list);
        (_list, _posts) = (list.SceneObject, new(this, Scroll(list)));
        _post = WebViewContainer.Create(Body);
        _post.OnUrlClicked += Follow;
        _nothing = Nothing("scroll", "rare", "UI/News_Empty_Title", "UI/News_Empty", Body, Align.MiddleCenter, 0, 60).SceneObject;
        _gone = Nothing("scroll", "rare", "UI/News_Gone_Title", "UI/News_Gone", Body, Align.MiddleCenter, 0, 60).SceneObject;
        var urls = new ActiveBuildSettings();
        var others = Row(Body);
        if (urls.GetUrl(UrlTarget.Discord) != null) Act("UI/WelcomeBack_Community", "button", others, ViewCommandExecutor.OpenDiscord, "chat").Grow();
        if (urls.GetUrl(UrlTarget.Facebook) != null) Act("UI/News_Page", "button", others, ViewCommandExecutor.OpenFacebook, "people").Grow();
        // Binds the manager's method right here, so Build fails if Init has not run.
        _type = Act("UI/News_Active", "button", Body, _newsfeedManager.ToggleActiveNewsfeedType);
        others.SceneObject.SetActive(others.Transform.ChildCount > 0);
    }

    protected override void Fill()
    {
        // The newest post goes to the cover and the others to the rows: three posts give a cover
        // and two rows, and a single post leaves the list hidden.
        var posts = _newsfeedManager.GetBlogPosts().OrderByDescending(post => post.PublishDateParsed).ToList();
        var isList = _openPost == null && _headline == null;
        var shown = isList ? posts.FirstOrDefault() : _openPost == null ? ToPost(_headline!) : posts.Find(post => post.entryId == _openPost);
        Head.SceneObject.SetActive(shown != null);
        _read.SceneObject.SetActive(isList);
        _list.SetActive(isList && posts.Count > 1);
        _nothing.SetActive(isList && posts.Count == 0);
        _type.SceneObject.SetActive(isList && _newsfeedProgression.IsPreviewAllowed());
        _type.GetInChildren<TextLabel>(inactive: true)[0].Say("UI/News_Active", ("TYPE", _newsfeedManager.ActiveNewsfeedType));
        var folder = _newsfeedManager.GetBaseResourcesPath();
        if (shown != null) _cover.Show(shown, folder, isList && _new.Contains(shown.entryId));
        var hasPost = !isList && shown != null;
        _post.SceneObject.SetActive(hasPost);
        if (!hasPost) _post.Close();
        if (hasPost) _post.Load(() => _headline != null ? ReadHeadline(_headline) : _newsfeedManager.ReadBody(shown!), folder, shown!.mainBodyFileName);
        // The requested post is not among the current ones, for example after an update removed
        // it.
        _gone.SetActive(!isList && shown == null);
        if (isList)
        {
            foreach (var post in posts.Skip(1)) _posts.Add().Show(post, folder, _new.Contains(post.entryId), Open);
            // Showing the list counts as seeing all its posts, while opening one directly marks
            // only that one.
            _newsfeedProgression.MarkPostsAsSeen([.. posts.Select(post => post.entryId)]);
        }
        else if (_openPost != null && shown != null) _newsfeedProgression.MarkPostAsSeen(_openPost);
    }

    protected override void HideInternal()
    {
        _newsfeedManager.OnNewsfeedUpdated -= RefreshWhileOpen;
        _post.Close();
        base.HideInternal();
    }

    protected override void OnDestroyed()
    {
        // The page can be destroyed before Init has set the manager.
        if (_newsfeedManager != null) _newsfeedManager.OnNewsfeedUpdated -= RefreshWhileOpen;
        base.OnDestroyed();
    }

    private void RefreshWhileOpen()
    {
        if (!IsHidden()) Refresh();
    }

    /// <param name="entryId">The post; null to show the list.</param>
    private void Open(string? entryId)
    {
        // The page itself stays on the list in this case.
        if (entryId != null && BuildSettings.Current.showDoduvAdoPostsInBrowser)
        {
            ViewCommandExecutor.ToDoduvAdo(entryId, null);
            return;
        }
        if (entryId != null) Track(entryId, isFromHomeScreen: false);
        _new.Remove(entryId ?? "");
        (_openPost, _headline, _goToListViewOnBackButton) = (entryId, null, entryId != null);
        // Comes after the state is set, as Fill reads it.
        Refresh();
        Body.Turn(isForward: entryId != null);
    }

    private void Track(string entryId, bool isFromHomeScreen)
    {
        // An id the manager does not know is not tracked, since the title comes from the post.
        if (_newsfeedManager.GetBlogPost(entryId) is { } post) LocalPlayer.Tracking.DoduvAdoPostClicked(_newsfeedManager.NewsfeedManifestHash, entryId, post.title, isFromHomeScreen);
    }

    /// <summary>Follows a link: to a place of the game, or to a web page in the browser. Links to the loyalty programme also identify the player.</summary>
    private void Follow(string address)
    {
        // Headlines have no entry id, so their links are not tracked.
        if (_openPost != null && _newsfeedManager.GetBlogPost(_openPost) is { } post)
            LocalPlayer.Tracking.DoduvAdoPostLinkClicked(_newsfeedManager.NewsfeedManifestHash, post.entryId, post.title, address);
        if (address.StartsWith(HtmlReader.Game, StringComparison.Ordinal)) ViewCommandExecutor.ToDeepLinks(address[HtmlReader.Game.Length..], null, null, null);
        else if ((address == BuildSettings.Current.loyaltyProgramUrl || address == BuildSettings.Current.loyaltyProgramUrlInNews) && Menus.Services?.vellIdService != null)
        {
            // The base method leaves the page even if the post was opened from the list, where the
            // override would only go back to it.
            base.HandleOnBackButtonPressed();
            ViewCommandExecutor.ConnectOrLogInWithVellIdThenOpenTheLoyaltyProgram(Transform);
        }
        else ViewCommandExecutor.OpenUrl(address);
    }

    /// <summary>
    /// Sets neither id nor date; the cover hides its date when there is none.
    /// </summary>
    private static BlogPost ToPost(HeadlineDTO headline) => new() { title = headline.headline, description = headline.subheadline, mainImageFileName = headline.name };

    /// <summary>The text of a headline, which is a term and not a web page.</summary>
    private static string? ReadHeadline(HeadlineDTO headline) => (headline.data as NewsItemData)?.body is { } body ? KalnLocalization.Translate(body) : null;
}

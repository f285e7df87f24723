/*
 * Shows a hero's level and lets the player read XP books, which take over part of the page while
 * they are open. BuildXp and BuildBooks create the widgets, so they have to run before anything is
 * refreshed. Opening goes from OnOpenXpBooks through RefreshXpBooks and SelectXpBook to
 * ShowBookCount, which limits the count and redraws price, loss, level bar and gains together.
 * OnApplyXpBook checks whether reading is possible, asks first if experience would be lost, and
 * leaves the reading to Consume. These steps share the state, the selected book and the count, so
 * a change to one of them needs ShowBookCount or ShowXp to become visible.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// The level, and the books that raise it. While the books are open they replace other parts of the page
public sealed partial class KalnHeroDetailsScreen
{
    public enum DetailsScreenState { Stats = 0, Consumables = 1 }

    private const float BookWidth = 184, BookHeight = 190;

    /// <summary>
    /// Widgets by book id. RefreshXpBooks adds one when it first meets an id and reuses it from
    /// then on, so repeated refreshes don't fill the row with duplicates.
    /// </summary>
    private readonly Dictionary<string, XpBookWidget> _loadedXpBookWidgets = [];

    /// <summary>When several books were read at once. A quick second tap is then ignored, while single books can be read as quickly as the player taps.</summary>
    private Appearance? _severalRead;
    private AnimatedUnitXpProgressBar _xpProgressBar = null!;
    private SceneObject _xpRow = null!, _books = null!;
    private Button _unitXpButton = null!, _closeBooks = null!, _fewerBooks = null!, _moreBooks = null!, _allBooks = null!;
    private CountDot _booksReady = null!;
    private WidgetList<XpBookWidget> _xpBookSlots = null!;
    private TextLabel _selectedXpBookName = null!, _selectedXpBookRarity = null!, _bookCountText = null!, _levelsBring = null!, _nextLevelBrings = null!;
    private UpgradePlaces _levelsBringUpgrades = null!, _nextLevelUpgrades = null!;
    private Localize _selectedXpBookGainedXp = null!;
    private CostButton _applyXpBook = null!;
    /// <summary>
    /// What the player chose, kept even while a hero is shown who can't use books. Test
    /// AreBooksOpen to learn what is on the page.
    /// </summary>
    private DetailsScreenState _currentState;
    /// <summary>
    /// Null until a book is chosen, and for a moment inside SelectXpBook. ShowBookCount relies on
    /// it being set.
    /// </summary>
    private IXpBookModel? _selectedXpBook;
    /// <summary>
    /// At least 1, even when the player owns no copy; the text then shows 0 instead. CountBooks and
    /// ShowBookCount keep it at or below GetMostBooks.
    /// </summary>
    private int _bookCount = 1;

    /// <summary>Whether the books are shown. They stay open while the player goes through the heroes, but are hidden for heroes that can't use them.</summary>
    private bool AreBooksOpen => _currentState == DetailsScreenState.Consumables && !_currentUnit.IsLocked() && !_currentUnit.IsMachineOfWar();

    /// <summary>
    /// Draws the level bar and, below it, what the next level brings. With open books and at least
    /// one copy owned, the bar also gets the experience of the chosen count as a preview: 3 books
    /// of 100 give 300. Without a selected book the comparison with null is false, so there is no
    /// preview.
    /// </summary>
    public void ShowXp(IUnitModel? unit)
    {
        if (unit == null) return;
        var isPreview = AreBooksOpen && _selectedXpBook?.GetAmount() > 0;
        _xpProgressBar.ShowWithoutAnimation(unit.GetXp(), isHeroDetailsScreen: true, isPreview ? _selectedXpBook!.GetXp() * _bookCount : null);
        // While the books are open, they tell what all their levels bring.
        var isTold = !AreBooksOpen && unit.GetXp().HasNextLevel;
        var gains = isTold ? LevelGains.FindNext(unit, _player) : default;
        // Runs even when there is nothing to tell, as the empty gains overwrite the words and
        // upgrades left from the hero shown before.
        Tell(gains, _nextLevelBrings, _nextLevelUpgrades);
        // A next level that brings nothing useful is explained by what comes later. A hero without
        // a next level gets the hint about a promotion, with open books too. In the other cases
        // the words from Tell stay.
        if (isTold && !gains.IsUseful) Say(_nextLevelBrings, LevelGains.LaterWords(unit, _player));
        else if (!isTold && CanLearnMoreOncePromoted(unit)) _nextLevelBrings.Say(PromotionTerm(unit));
    }

    private bool CanLearnMoreOncePromoted(IUnitModel unit) => unit.GetXp() is { HasNextLevel: false } && HasMoreLevelsOncePromoted(unit);

    /// <summary>The text for the highest level. It mentions a promotion only if that brings further levels.</summary>
    private string HighestLevelTerm => !CanLearnMoreOncePromoted(_currentUnit) ? "UI/HeroDetailsScreen_UnitXpProgressBarMax"
        : LevelGains.IsAscent(_currentUnit, _player) ? "UI/HeroDetailsScreen_MaxXpLvl_Ascend" : TermOf(KalnLocalization.Flyouts.HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl);

    private string PromotionTerm(IUnitModel unit) => LevelGains.IsAscent(unit, _player) ? "UI/LevelGains_Ascent" : "UI/LevelGains_Promotion";

    private bool HasMoreLevelsOncePromoted(IUnitModel unit) => HasMoreLevelsOncePromoted(unit, _player.UnitProgression);

    /// <summary>
    /// Compares the level limit at the unit's highest progression with its present limit. If those
    /// were 50 and 35 the answer is yes, if both were 50 it is no. Locked heroes and machines of
    /// war are ruled out before their experience is read.
    /// </summary>
    internal static bool HasMoreLevelsOncePromoted(IUnitModel unit, IUnitProgression units)
    {
        if (unit.IsLocked() || unit.IsMachineOfWar()) return false;
        return units.GetMaxXpLevelForProgressionIndex(units.GetMaxProgressionLevel(unit.Id), unit.Id) > unit.GetXp().MaxLevel;
    }

    public void RefreshXp() => ShowXp(_currentUnit);

    public void OnOpenXpBooks()
    {
        // Has to be set before the books are refreshed, because that ends in ShowXp, which draws
        // the preview only if AreBooksOpen is already true.
        _currentState = DetailsScreenState.Consumables;
        ShowPanels();
        RefreshXpBooks(preselect: true);
        // The layout has to be computed first, as the books fly in to their final places.
        Layout.MarkDirty((RectTransform)_books.Transform);
        Canvas.LayoutAll();
        foreach (var (place, part) in _books.Transform.Cast<Transform>().Index()) ((RectTransform)part).Enter(place);
    }

    /// <summary>The back button closes the books first.</summary>
    public override void HandleOnBackButtonPressed()
    {
        if (AreBooksOpen) OnCloseXpBooks();
        else base.HandleOnBackButtonPressed();
    }

    /// <summary>
    /// Does nothing if the books are closed already, so callers can use it before opening a popup
    /// without checking. The state is reset before the test for a missing hero, so the books also
    /// count as closed when there is none.
    /// </summary>
    public void OnCloseXpBooks()
    {
        if (_currentState == DetailsScreenState.Stats) return;
        _currentState = DetailsScreenState.Stats;
        if (_currentUnit == null) return;
        ShowPanels();
        ShowXp(_currentUnit);
    }

    public void HandleOnXpBookTapped(IXpBookModel book) => SelectXpBook(book);

    /// <param name="preselect">Whether to select the book that the hero needs. Otherwise the selection stays.</param>
    public void RefreshXpBooks(bool preselect)
    {
        var books = _player.consumablesProgression.GetAllXpBooks();
        foreach (var book in books)
        {
            if (!_loadedXpBookWidgets.TryGetValue(book.Id, out var widget)) widget = _loadedXpBookWidgets[book.Id] = _xpBookSlots.Add();
            // Runs for reused widgets too, so that they show the present amount after books were
            // read or gained.
            widget.Init(HandleOnXpBookTapped).Show(book, XpBookWidget.Options.AlwaysShowAmount);
            if (book.GetAmount() >= 1) widget.Enable();
            else widget.Disable();
        }
        // Without any book nothing gets selected. Selecting the same book again keeps its count,
        // but ShowBookCount lowers it to what is still possible.
        if ((preselect ? FindBookToRead(books) : _selectedXpBook) is { } chosen) SelectXpBook(chosen);
    }

    /// <summary>The smallest book that brings the hero to the highest level. If most of it would be lost, or none is enough, the largest one of which nothing is lost.</summary>
    private IXpBookModel? FindBookToRead(List<IXpBookModel> books)
    {
        // Suppose 500 are needed. With books of 100, 400 and 900, the 900 is chosen, as it is not
        // above twice the need. With 100, 400 and 2000, the 2000 is too wasteful and the 400 is
        // chosen. With only the 2000 there is no smaller one to fall back on, so it is chosen
        // after all. If no book is owned and affordable, the first of the list is taken, so that
        // the panel still has something to show.
        var needed = _currentUnit.GetXp().RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity;
        List<IXpBookModel> readable = [.. books.Where(book => book.GetAmount() > 0 && book.CanAfford()).OrderBy(book => book.GetXp())];
        var (enough, whole) = (readable.Find(book => book.GetXp() >= needed), readable.FindLast(book => book.GetXp() <= needed));
        return (enough?.GetXp() > needed * 2 ? whole : null) ?? enough ?? whole ?? books.FirstOrDefault();
    }

    public void SelectXpBook(IXpBookModel book)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.HeroDetailScreen, "Selecting XP book {0}", book.Id);
        // Must come before the deselection, which clears the field that is compared here. Another
        // book starts at one copy, while a repeated tap on the same book keeps the count.
        if (book.Id != _selectedXpBook?.Id) _bookCount = 1;
        DeselectCurrentXpBook();
        _selectedXpBook = book;
        _loadedXpBookWidgets.GetValueOrDefault(book.Id)?.Select();
        _selectedXpBookName.Say(KalnLocalization.Consumables.ConsumableNameTerm(book.Id));
        // The colour name is built from the rarity: one that prints as Rare gives "rare+45".
        _selectedXpBookRarity.Say(KalnLocalization.Consumables.ColouredRarityName, book.GetRarity()).In($"{book.GetRarity()}+45".ToLowerInvariant());
        ShowBookCount();
    }

    public void DeselectCurrentXpBook()
    {
        if (_selectedXpBook != null) _loadedXpBookWidgets.GetValueOrDefault(_selectedXpBook.Id)?.Deselect();
        _selectedXpBook = null;
    }

    /// <summary>
    /// Checks run from the most basic obstacle to the least: no selection, a read of several books
    /// still on show, the highest level, then what the model requires. The level comes before cost
    /// and amount, so that a hero who can't learn more isn't reported as lacking gold or books.
    /// Requirements without a case here do nothing.
    /// </summary>
    public void OnApplyXpBook(SceneObject anchor)
    {
        if (_selectedXpBook is not { } book || _severalRead is { IsRead: false }) return;
        var xp = _currentUnit.GetXp();
        if (xp.HasReachedMaxLevel)
        {
            FlyoutManager.ShowGenericMessage(HighestLevelTerm, anchor);
            return;
        }
        switch (_currentUnit.CanXpBookBeConsumed(book.Id))
        {
            case OperationRequirements.MissingResources:
                OnCloseXpBooks();
                ViewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold);
                break;
            case OperationRequirements.MissingObject:
                FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing, anchor);
                break;
            case OperationRequirements.Ready:
                // Both are taken now, as the popup calls back later, when the count may have
                // changed. With 250 experience missing, 3 books of 100 lose 50 and the player is
                // asked first; 2 books lose nothing and are read at once.
                var (count, lost) = (_bookCount, GetLostXp(book));
                if (lost == 0) Consume(book, count);
                else
                {
                    OnCloseXpBooks();
                    ViewCommandExecutor.ShowApplyXpBookWarningPopup(book.Id, xp.RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity, lost, () => Consume(book, count));
                }
                break;
        }
    }

    private void Consume(IXpBookModel book, int count)
    {
        // Read before the books are consumed, because the rise is found by comparing it with the
        // level afterwards. From 7 to 9, the gains cover both levels and not just the last one.
        var level = _currentUnit.GetXp().CurrentLevel;
        for (var i = 0; i < count; i++) ViewCommandExecutor.ConsumeXpBook(_currentUnit.Id, book.Id);
        var hasRisen = _currentUnit.GetXp().CurrentLevel != level;
        var gains = LevelGains.Find(_currentUnit, _player, level, _currentUnit.GetXp().CurrentLevel);
        if (hasRisen) SoundPlayer.Instance?.OnXPBookApplyLevelUp();
        else SoundPlayer.Instance?.OnXPBookApply();
        // Reset before the menus are refreshed, so that the page is redrawn with one book and not
        // with the count just used.
        _bookCount = 1;
        if (count > 1) _severalRead = Appearance.Now;
        Menus.Refresh();
        _xpProgressBar.XpGained.Label.Pop(0, 1.3f);
        if (hasRisen) _xpProgressBar.CurrentXpLevel.Pop(0, 1.9f);
        // A new level changes no statistic by itself, so that a message tells what it is good for.
        if (!hasRisen) return;
        // Uses the gains found between the old and the new level; if they are of no use yet, the
        // message says what later levels will bring.
        var (term, values) = gains.IsUseful ? gains.Words : LevelGains.LaterWords(_currentUnit, _player);
        FlyoutManager.ShowGenericMessage(text => text.Show(term, values), _xpProgressBar.SceneObject);
    }

    /// <summary>The experience that would be lost because the hero reaches the highest level for its stars.</summary>
    private int GetLostXp(IXpBookModel book) => Math.Max(0, book.GetXp() * _bookCount - _currentUnit.GetXp().RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity);

    /// <summary>The greatest number of books that the player has, can pay for and needs. At least one, so that the button can tell what is missing.</summary>
    private int GetMostBooks(IXpBookModel book) => Math.Max(1, Math.Min(book.GetAmount(), Math.Min(GetNeededBooks(book), GetAffordableBooks(book))));

    /// <summary>
    /// Division rounded up: with 250 missing and 100 per book, (250 + 99) / 100 gives 3, and with
    /// 200 missing it gives 2. With nothing missing the result is 0, which GetMostBooks raises to
    /// 1. The divisor is at least 1, so a book without experience can't cause a division by zero.
    /// </summary>
    private int GetNeededBooks(IXpBookModel book) =>
        (_currentUnit.GetXp().RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity + book.GetXp() - 1) / Math.Max(1, book.GetXp());

    /// <summary>
    /// Rounded down: 1000 gold at 300 each pays for 3. A free book gives the greatest integer, so
    /// that gold sets no limit in GetMostBooks.
    /// </summary>
    private int GetAffordableBooks(IXpBookModel book) =>
        book.GetCost() > 0 ? _player.resourceProgression.GetResourceAmount(ResourceType.gold) / book.GetCost() : int.MaxValue;

    /// <summary>
    /// Stays silent while more books can be added. Otherwise the limits are tested in turn, and
    /// gold is what remains: with 5 owned, 4 needed and 2 affordable, a count of 2 is below the
    /// first two, so gold is named.
    /// </summary>
    private void TellWhyNoMoreBooks(SceneObject anchor)
    {
        if (_selectedXpBook is not { } book || _bookCount < GetMostBooks(book)) return;
        var reason = _currentUnit.GetXp().HasReachedMaxLevel ? HighestLevelTerm
            : book.GetAmount() == 0 ? TermOf(KalnLocalization.Flyouts.HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing)
            : book.GetAmount() <= _bookCount ? "UI/HeroDetailsScreen_NoMoreBooks_All"
            : GetNeededBooks(book) <= _bookCount ? "UI/HeroDetailsScreen_NoMoreBooks_Enough" : "UI/HeroDetailsScreen_NoMoreBooks_Gold";
        TooltipManager?.ShowDescription(anchor, ArrowPosition.Down, text => text.Show(reason));
    }

    private void CountBooks(int to)
    {
        if (_selectedXpBook is not { } book) return;
        // Takes any number: the button for all books passes the greatest integer and gets
        // GetMostBooks, and one step below 1 stays at 1. GetMostBooks is never below 1, which
        // Clamp needs, as it throws if the minimum exceeds the maximum.
        _bookCount = Math.Clamp(to, 1, GetMostBooks(book));
        ShowBookCount();
    }

    /// <summary>
    /// Redraws everything that depends on the selected book and its count. A book must be selected
    /// before the call.
    /// </summary>
    private void ShowBookCount()
    {
        var book = _selectedXpBook!;
        // Limited again here because books or gold may have been spent since the count was chosen:
        // a count of 5 drops to 2 if only 2 copies are left.
        _bookCount = Math.Min(_bookCount, GetMostBooks(book));
        var isUseful = book.GetAmount() >= 1 && !_currentUnit.GetXp().HasReachedMaxLevel;
        Allow(_fewerBooks, _bookCount > 1);
        Allow(_moreBooks, _bookCount < GetMostBooks(book));
        _allBooks.Interactable = _moreBooks.Interactable;
        _bookCountText.Say("UI/HeroDetailsScreen_BookCount", ("COUNT", book.GetAmount() == 0 ? 0 : _bookCount), ("ALL", book.GetAmount()));
        // A missing book or a hero at the highest level counts as no loss, so that the text
        // doesn't warn about a reading that can't happen.
        var lost = isUseful ? GetLostXp(book) : 0;
        _selectedXpBookGainedXp.Label.Color = Theme.Color(lost > 0 ? "gold" : "rare+50");
        if (lost > 0) _selectedXpBookGainedXp.Show("UI/HeroDetailsScreen_XpGainedFromBook_Lost", ("XP_GAINED", book.GetXp() * _bookCount), ("WASTED_XP", lost));
        else KalnLocalization.Ui.HeroDetailsScreen_XpGainedFromBook(_selectedXpBookGainedXp, book.GetXp() * _bookCount);
        _applyXpBook.ShowReady(isUseful);
        _applyXpBook.Words.Say(_bookCount == 1 ? "UI/HeroDetailsScreen_ReadBooks_One" : "UI/HeroDetailsScreen_ReadBooks_Plural", ("COUNT", _bookCount));
        // The price is for all chosen books, while CanAfford is handed over without the count.
        // That is enough, since a count above one is already limited by GetAffordableBooks.
        _applyXpBook.Show(Cost.Of(ResourceType.gold, book.GetCost() * _bookCount, book.CanAfford));
        ShowXp(_currentUnit);
        ShowWhatLevelsBring(book.GetAmount() == 0 ? 0 : book.GetXp() * _bookCount);
    }

    private static void Allow(Button step, bool isAllowed)
    {
        step.Interactable = isAllowed;
        // Relies on the sign being the last image inside the button, as Step adds it after
        // creating the button. An image added later would be coloured instead.
        step.GetInChildren<Image>().Last().Color = Theme.Color(isAllowed ? "text" : "muted");
    }

    /// <summary>
    /// Finds the level the hero would reach with this experience and tells what lies between it and
    /// the present one. Nothing is consumed; 0 is passed when the player has no copy.
    /// </summary>
    private void ShowWhatLevelsBring(int xpGained)
    {
        var xp = _currentUnit.GetXp();
        var gains = GainsOf(_currentUnit, xp.After(xpGained).CurrentLevel);
        Tell(gains, _levelsBring, _levelsBringUpgrades);
        // If those levels bring nothing useful, the text names what later levels bring, or the
        // promotion that allows more levels, or is emptied when neither applies.
        if (!gains.IsUseful) Say(_levelsBring, xp.HasNextLevel ? LevelGains.LaterWords(_currentUnit, _player) : (CanLearnMoreOncePromoted(_currentUnit) ? PromotionTerm(_currentUnit) : "", []));
    }

    private LevelGains GainsOf(IUnitModel unit, Level level) => LevelGains.Find(unit, _player, unit.GetXp().CurrentLevel, level);

    private static void Say(TextLabel label, (string Term, (string, object?)[] Values) words) => label.Say(words.Term, words.Values);

    private static void Tell(LevelGains gains, TextLabel words, UpgradePlaces upgrades)
    {
        Say(words, gains.Words);
        upgrades.Show(gains.Upgrades);
    }

    private void BuildXp()
    {
        var row = Row(Body, 18);
        _xpRow = row.SceneObject;
        _xpProgressBar = AnimatedUnitXpProgressBar.CreateWide(row);
        _xpProgressBar.Tell(HandleOnXPBarTapped);
        _nextLevelBrings = Text("", "body", _xpProgressBar.Note).In("muted+30").TellAtRest(() => TellLevels(_nextLevelBrings, HandleOnXPBarTapped));
        // Lets the label receive the touch that TellAtRest waits for.
        _nextLevelBrings.RaycastTarget = true;
        _nextLevelUpgrades = UpgradePlaces.Create(_xpProgressBar.Note, 44);
        _unitXpButton = Shape.New<Button>("Books", "button.turquoise", row).Size(116, 96).Tap(OnOpenXpBooks).TaughtAs(TutorialType.XpBookPlusButton);
        Parts.Thing("book", "rare", _unitXpButton, Align.MiddleCenter, 0, 2, 84);
        _booksReady = CountDot.On(_unitXpButton);
        // Has the size of the button that opens the books and follows it in the row. ShowXpButton
        // shows one of the two at most, so that they appear to swap.
        _closeBooks = Shape.New<Button>("CloseBooks", "button", row).Size(116, 96).Tap(OnCloseXpBooks);
        Sign("close", "text", _closeBooks, Align.MiddleCenter, 0, 2, 60);
    }

    private void BuildBooks()
    {
        var area = Stack(Body, 18);
        _books = area.SceneObject;
        // Five books and the four gaps between them fill the page width: at a width of 1000, (1000
        // - 920) / 4 leaves gaps of 20. Another number of books in the row needs another formula.
        var slots = Row(area, (PageLayout.Width - BookWidth * 5) / 4);
        _xpBookSlots = new(this, slots, BookWidth, BookHeight);
        var chosen = Row(area, 16, "line");
        chosen.Padding = new(28, 20, 14, 14);
        var words = Stack(chosen, 0).Grow();
        _selectedXpBookName = Text("", "title", words);
        var about = Row(words, 14);
        _selectedXpBookRarity = Text("", "body", about);
        _selectedXpBookGainedXp = Text("", "body", about).Grow().In("rare+50").SceneObject.Add<Localize>();
        var levels = Row(area, 14);
        _levelsBring = Text("", "body", levels).In("muted+30").TellAtRest(() => TellLevels(_levelsBring, () => { }));
        _levelsBring.RaycastTarget = true;
        _levelsBringUpgrades = UpgradePlaces.Create(levels, 60);
        Text("UI/HeroDetailsScreen_LevelsAlone", "caption", area);
        // Created after the words, and in the order minus, count, plus, because they all share one
        // row.
        _fewerBooks = Step("minus", -1);
        _bookCountText = Text("", "title.center", chosen);
        // The field is still unset while this line builds the button. The lambda reads it only
        // when it runs.
        _moreBooks = Step("plus", 1).TellAtRest(() => TellWhyNoMoreBooks(_moreBooks.SceneObject));
        var actions = Row(area, 20);
        _allBooks = Act("UI/HeroDetailsScreen_AllBooks", "button", actions, () => CountBooks(int.MaxValue)).Size(240, 134).TellAtRest(() => TellWhyNoMoreBooks(_allBooks.SceneObject));
        _applyXpBook = CostButton.Create("UI/HeroDetailsScreen_ReadBooks_One", "button.primary", actions, () => OnApplyXpBook(_applyXpBook.SceneObject), height: 134).Grow();
        _applyXpBook.Breathe(0.012f);

        Button Step(string sign, int by)
        {
            // The count is read at each tap, not when the button is built, and CountBooks keeps
            // the result in range.
            var button = Shape.New<Button>(sign, "button", chosen).Size(112, 104).Tap(() => CountBooks(_bookCount + by));
            Sign(sign, "text", button, Align.MiddleCenter, 0, 2, 56);
            return button;
        }
    }

    /// <summary>Shows the button to the books, but not for machines of war and locked heroes.</summary>
    private void ShowXpButton(bool canLearn)
    {
        var (isOpen, books) = (AreBooksOpen, _player.consumablesProgression);
        _unitXpButton.SceneObject.SetActive(canLearn && !isOpen && books.IsXpBookUnlocked());
        _closeBooks.SceneObject.SetActive(isOpen);
        // Counts all copies of all books, so 3 of one and 2 of another give 5. It is 0 if no book
        // is ready to be used or the hero has reached the highest level.
        _booksReady.Show(books.IsAnyXpBookReadyToBeUsed() && !_currentUnit.GetXp().HasReachedMaxLevel ? books.GetAllXpBooks().Sum(book => book.GetAmount()) : 0);
    }

    /// <summary>Explains why the hero needs no further levels for now.</summary>
    private void TellLevels(TextLabel words, Action otherwise)
    {
        // Only the text that says the level is enough has this explanation, and only if a later
        // rank needs a higher one. Otherwise the caller's action runs: the level bar's tooltip for
        // one label, nothing for the other.
        if (words.Get<Localize>()?.Term != "UI/LevelGains_Enough" || _player.UnitProgression.FindRankThatNeedsMore(_currentUnit.Id) is not { } later) otherwise();
        else TooltipManager?.ShowDescription(words.SceneObject, ArrowPosition.Down, text => text.Show("UI/LevelGains_Enough_Text", ("RANK", KalnLocalization.Units.RankNameTerm(later.Rank)), ("LEVEL", later.Level)));
    }

    private void HandleOnXPBarTapped() => TooltipManager.ShowTitleDescription(_xpProgressBar.SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.HeroDetails_XpBar);
}

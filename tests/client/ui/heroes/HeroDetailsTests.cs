/*
 * Drives the hero details page in a simulated window and checks what the player sees and what it
 * costs him. A test opens a prepared state, usually through Open, then taps buttons by name, calls
 * the page directly or moves a finger, lets the world run with _world.Wait(), and at last reads
 * scene objects or the player's progression. Cheat and "Locally" calls put the player into
 * situations that the prepared state does not have. Where such a change comes after the page has
 * opened, the test refreshes the page or triggers an action that reads the new values.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class HeroDetailsTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so no case inherits the scene,
    /// window or player of another. The world has to stand before a page can begin, which the field
    /// initializer ensures.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The wait lets the page come up before Get() is asked for it. The player belongs to the same
    /// menus as the page, so a test can change his goods or heroes behind the page that it got.
    /// </summary>
    private KalnHeroDetailsScreen Open(string state, out UserProgression player)
    {
        var menus = new HeroDetailsPage().Begin(state);
        _world.Wait();
        player = menus.Player;
        return menus.heroDetails.Get()!;
    }

    [Fact]
    public void ButtonsStayInPlaceHoweverMuchThereIsToTellAboutAHero()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var page = Open(HeroDetailsPage.Grown, out _);
        // One entry per hero, each with three heights on the screen: the arrow, the gold plate and
        // the experience bar.
        List<float[]> heights = [];
        for (var i = 0; i < 10; i++)
        {
            // Who has all stars has no row for the next one.
            if (page.GetCurrentUnit().GetUnitProgressionChangeCosts() != null)
                heights.Add([HeightOf("right"), HeightOf("plate.gold"), page.GetInChildren<AnimatedUnitXpProgressBar>()[0].RectTransform.OnScreen().Center.Y]);
            _world.Tap("right");
            _world.Wait();
        }
        // Heroes without a next star are skipped above, so ten steps may leave few entries. With
        // one entry or none the comparison below would prove nothing.
        Assert.True(heights.Count > 3);
        // The three heights are compared one by one with those of the first hero: 400 and 401.5
        // count as the same place, 400 and 402 do not.
        Assert.All(heights, it => Assert.Equal(heights[0], it, (a, b) => MathF.Abs(a - b) < 2));

        // First throws when no button has that name, so a vanished button fails the test instead
        // of being passed over.
        float HeightOf(string name) => page.GetInChildren<Button>().First(it => it.SceneObject.Name == name).RectTransform.OnScreen().Center.Y;
    }

    [Fact]
    public void ALongNameEndsBeforeThePower()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        // The wide window has to be set before the page opens, so that the page is laid out for it
        // from the start.
        Display.Size = new(1280, 800);
        var page = Open(HeroDetailsPage.New, out var player);
        player.UnitProgression.Cheat_UnlockAll();
        player.UnitProgression.Cheat_MaxOutAll();
        // Unlocking came first, so the longest name is sought among far more than the heroes of a
        // new player.
        var longest = player.UnitProgression.GetUnlockedUnits().MaxBy(it => KalnLocalization.Units.UnitShortName(it.Id).Length)!;
        page.OpenAt(new([longest], 0));
        page.Refresh();
        _world.Wait();
        var labels = page.GetInChildren<TextLabel>();
        var (name, power) = (labels.First(it => it.Text == KalnLocalization.Units.UnitShortName(longest.Id)), labels.First(it => it.Text == Numbers.Write(longest.GetPower())));
        // The lower bound proves that the name really is long, as a short one would keep clear of
        // the power in any layout. The upper bound keeps the drawn text within its own label.
        Assert.InRange(name.DrawnSize.X, 300, name.RectTransform.Rect.Width);
        Assert.True(name.RectTransform.OnScreen().Max.X < power.RectTransform.OnScreen().Min.X);
    }

    /// <summary>The others must still be found.</summary>
    [Theory, InlineData(true, " +"), InlineData(false, "")]
    public void OfTheUpgradesThatALevelOpensThoseAreMarkedThatThePlayerHas(bool isMarked, string expected)
    {
        Open(HeroDetailsPage.New, out var player);
        var upgrade = player.UpgradeProgression.GetUpgrade(player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!);
        var places = UpgradePlaces.Create(new SceneObject("Places", typeof(RectTransform)), 60);
        // The same upgrade stands in three places, and only the middle one has its last flag set.
        // Marked, the tiles read " + ", which is " +" after TrimEnd; unmarked, they read three
        // spaces, which leaves nothing.
        places.Show([new(0, upgrade, 5, false), new(1, upgrade, 5, true), new(2, upgrade, 5, false)], isMarked: isMarked);
        var marks = places.GetInChildren<ThingTile>().Select(place => place.GetInChildren<Image>().Any(sign => sign.ActiveAndEnabled && sign.Sprite?.Name == "plus") ? "+" : " ");
        Assert.Equal(expected, string.Concat(marks).TrimEnd());
    }

    /// <summary>
    /// Four upgrades fit where four are allowed, so nothing is counted. Of six only three are
    /// drawn, because the counter takes the fourth place itself: 3 shown and "+3" make six again.
    /// </summary>
    [Theory, InlineData(4, 4, ""), InlineData(6, 3, "+3")]
    public void WhatHasNoRoomInASmallRowIsCounted(int upgrades, int shown, string others)
    {
        Open(HeroDetailsPage.New, out var player);
        var upgrade = player.UpgradeProgression.GetUpgrade(player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!);
        var places = UpgradePlaces.Create(new SceneObject("Places", typeof(RectTransform)), 60);
        places.Show([.. Enumerable.Range(0, upgrades).Select(i => new LevelGains.Place(i, upgrade, 5, true))], most: 4);
        Assert.Equal(shown, places.GetInChildren<ThingTile>().Length);
        Assert.Equal(others, string.Concat(places.GetInChildren<TextLabel>().Select(it => it.Text).Where(it => it.StartsWith('+'))));
    }

    [Fact]
    public void ATapInTheCollectionLeadsToTheHeroAndArrowsGoRoundInItsOrder()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.New);
        _world.Wait();
        menus.heroCollection.Get()!.SwitchSortMode(KalnHeroCollectionScreen.SortMode.ByPower);
        _world.Wait();
        // The expected order is worked out from the player's units with the screen's own
        // comparison, not read from the cards, so cards in a wrong order are noticed.
        var cards = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen().Order(Comparer<IUnitModel>.Create(KalnHeroCollectionScreen.CompareByPower)).Select(unit => unit.Id).ToArray();
        _world.Tap(HeroWidget.GAMEOBJECT_NAME_FOR_TUTORIAL + cards[0]);
        var page = menus.heroDetails.Get()!;
        Assert.Equal(cards[0], page.GetCurrentUnit().Id);
        List<string> seen = [];
        for (var i = 0; i < 3; i++)
        {
            _world.Tap("left");
            seen.Add(page.GetCurrentUnit().Id);
        }
        // From the first hero the left arrow goes round to the end of the list: last, last but
        // one, last but two. Three taps to the right then have to lead back to the first.
        Assert.Equal([cards[^1], cards[^2], cards[^3]], seen);
        for (var i = 0; i < 3; i++) _world.Tap("right");
        Assert.Equal(cards[0], page.GetCurrentUnit().Id);
        _world.Tap("right");
        Assert.Equal(cards[1], page.GetCurrentUnit().Id);
        // A finger that moves 30 to the left is too short to turn the page, while 200 leads to the
        // next hero and 200 to the right leads back.
        Swipe(-30);
        Assert.Equal(cards[1], page.GetCurrentUnit().Id);
        Swipe(-200);
        Assert.Equal(cards[2], page.GetCurrentUnit().Id);
        Swipe(200);
        Assert.Equal(cards[1], page.GetCurrentUnit().Id);
        // Turning is read from the parent of the hero's object. Single also demands that no second
        // hero is left on the stage by the swipes before.
        var place = SceneObject.FindAll<ParallaxingRotation>().Single().Transform.Parent!;
        // After half a second of rest the same 200 turn the hero instead of the page. The angle
        // has to be read before the release, because afterwards it is back at 0.
        Swipe(-200, restSeconds: 0.5f, () => Assert.InRange(place.LocalAngles.Y, 100, 150));
        Assert.Equal(cards[1], page.GetCurrentUnit().Id);
        Assert.Equal(0, place.LocalAngles.Y);
        page.ShowUnitWidget(2);
        _world.Wait();
        // The hero is still the same but stands under another parent, so what was found in "place"
        // no longer leads to him.
        Assert.Equal((cards[1], false), (page.GetCurrentUnit().Id, SceneObject.FindAll<ParallaxingRotation>().Single().Transform.Parent == place));
        page.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.True(page.IsHidden());
    }

    [Fact]
    public void ASwipeThatBeginsOnAnUpgradeLeadsToTheNextHero()
    {
        var page = Open(HeroDetailsPage.Grown, out _);
        _world.Wait();
        // The swipe starts in the middle of an upgrade tile that can be seen, which is where a tap
        // would otherwise have an effect.
        var (hero, from) = (page.GetCurrentUnit().Id, page.GetInChildren<ThingTile>().First(it => it.SceneObject.ActiveInHierarchy).RectTransform.OnScreen().Center);
        for (var i = 0; i <= 10; i++)
        {
            // Eleven steps of one finger: it begins at 0, moves by 20 each time and ends 200 away.
            // It goes left from the right half of the 540 wide window and right from the left
            // half, so it has room. Unlike Swipe, which calls the stage itself, this goes through
            // the simulated device, so the tile and the stage both have their chance at the
            // finger.
            Devices.Simulate(new Finger(0, from + new Vector2((from.X > 270 ? -20 : 20) * i, 0), i == 0 ? TouchPhase.Began : i == 10 ? TouchPhase.Ended : TouchPhase.Moved));
            _world.Step();
        }
        _world.Wait();
        Assert.NotEqual(hero, page.GetCurrentUnit().Id);
        // The finger was pressed and lifted, yet this must not count as a tap that opens the
        // upgrade.
        Assert.All(SceneObject.FindAll<PanelPopup>(), static it => Assert.True(it.IsHidden()));
    }

    /// <summary>Some would stand too high in the picture, or not fit into it.</summary>
    [Fact]
    public void TheCatalogueSaysHowAHeroStandsOnTheStage()
    {
        var page = Open(HeroDetailsPage.Grown, out var player);
        // The numbers differ from one another so that the expected values below show which of them
        // went where.
        KalnUnitType look = new() { isReady = true, CameraSettings = new() { _stageScale = 0.5f, _hdsUnitY = 0.2f, _hdsUnitOffset = new(1, 0.1f, 0), _podiumScale = 4, _fieldOfView = 54 } };
        KalnVisualConfiguration visuals = new();
        BoardSetup.Fill(visuals, new());
        // All units of the collection share this one look, so it does not matter which hero comes
        // next.
        KalnVisuals.Init(visuals, new(player.UnitProgression.GetAllUnitsForCollectionScreen().ToDictionary(unit => unit.Id, _ => look)));
        try
        {
            // The hero on the stage was placed before the catalogue was exchanged, so another one
            // has to come for the new numbers to be used.
            page.OnNextHeroPressed();
            _world.Wait();
            var hero = SceneObject.FindAll<ParallaxingRotation>().Single().Transform;
            // The height is the sum of two settings, 0.2 from _hdsUnitY and 0.1 from the offset,
            // which makes 0.3. The scale is that of the stage.
            Assert.Equal((new(1, 0.3f, 0), new(0.5f)), (hero.LocalPosition, hero.LocalScale));
            // The podium's parent has the scale 2, which is _podiumScale 4 times _stageScale 0.5.
            Assert.Equal((new(2), 38), (SceneObject.FindAll<MeshFilter>().Single(it => it.SceneObject.Name == "Podium").Transform.Parent!.LocalScale, SceneObject.FindAll<LensInPlace>().Single(it => it.Angle != 0 && it.ActiveAndEnabled).Angle));
            // Nobody sees a look that is still being made.
            look.isReady = false;
            // The catalogue holds the same object that was just changed, so the next hero finds
            // his look unready without another Init.
            page.OnNextHeroPressed();
            _world.Wait();
            Assert.Empty(SceneObject.FindAll<ParallaxingRotation>());
        }
        finally
        {
            // The catalogue is static and outlives this world. It is emptied even when an
            // assertion fails, or later tests would find these looks.
            KalnVisuals.Init(visuals, []);
        }
    }

    /// <param name="restSeconds">A finger that rests first turns the hero.</param>
    private void Swipe(float by, float restSeconds = 0, Action? beforeRelease = null)
    {
        // Calls the stage's handlers in the order in which a real pointer would: down, begin drag,
        // drag, end drag, up. The finger starts at 270, the middle of a window 540 wide.
        var stages = SceneObject.FindAll<HeroDetailScreenStagesManager>().Single();
        PointerEvent finger = new() { PressPosition = new(270, 600), Position = new(270, 600) };
        stages.OnPointerDown(finger);
        // The rest has to lie between the press and the beginning of the drag, since this is what
        // tells turning the hero from turning the page.
        if (restSeconds > 0) _world.Wait(restSeconds);
        stages.OnBeginDrag(finger);
        // Two moves, half the way and then the whole: a swipe by -200 goes from 270 to 170 and
        // then to 70.
        foreach (var share in new[] { 0.5f, 1 })
        {
            finger.Position = new(270 + by * share, 600);
            stages.OnDrag(finger);
            _world.Wait(0.1f);
        }
        // Runs with the finger still down at the full distance, for what the release undoes.
        beforeRelease?.Invoke();
        stages.OnEndDrag(finger);
        stages.OnPointerUp(finger);
        _world.Wait();
    }

    [Fact]
    public void BooksRaiseTheLevelAsPromisedAndCostGold()
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        // Experience and gold are noted before anything is read, because promise and price are
        // both reckoned from here.
        var (before, gold) = (page.GetCurrentUnit().GetXp(), player.resourceProgression.GetResourceAmount(ResourceType.gold));
        var book = player.consumablesProgression.GetAllXpBooks()[0];
        _world.Tap($"ButtonBook_{book.Id}");
        // Tapping the book chose one, and this makes it two. Hence the factor 2 in the experience
        // and in the gold below.
        _world.Tap("plus");
        _world.Tap("UI/HeroDetailsScreen_ReadBooks_One");
        var promised = before.After(2 * book.GetXp()).CurrentLevel;
        Assert.True(promised > before.CurrentLevel);
        Assert.Equal(promised, page.GetCurrentUnit().GetXp().CurrentLevel);
        Assert.Equal(gold - 2 * book.GetCost(), player.resourceProgression.GetResourceAmount(ResourceType.gold));
        // Five of this kind were there and two have been read.
        Assert.Equal(3, book.GetAmount());
    }

    /// <summary>Nobody has to look for what the number at the books means when the hero has learned all that he can.</summary>
    [Theory, InlineData(0, true), InlineData(1_000_000, false)]
    public void BooksAreCountedForWhoCanStillLearn(int xp, bool isCounted)
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        // Zero leaves the hero as he is, while a million is meant to exceed what he can learn, and
        // then the dot has to go.
        player.UnitProgression.GrantXpLocally(page.GetCurrentUnit().Id, xp);
        // With the books open this closes only them, not the page, so that the "Books" button with
        // its dot can be seen again.
        page.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.Equal(isCounted, SceneObject.FindAll<Button>().Single(it => it.SceneObject.Name == "Books" && it.ActiveAndEnabled).GetInChildren<CountDot>().Any());
    }

    /// <summary>Whoever has all stars is not told to win another one.</summary>
    [Theory, InlineData(1, "UI/HeroDetailsScreen_MaxXpLvl_Ascend"), InlineData(2, "UI/HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl"), InlineData(99, "UI/HeroDetailsScreen_UnitXpProgressBarMax")]
    public void BooksSayWhatKeepsAHeroFromLearningMore(int step, string words)
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        // The step comes before the level, because how far experience can go depends on how far
        // the hero has risen. The three steps stand for different obstacles, each with its own
        // words.
        player.UnitProgression.Cheat_UnitStatProgressionIndex(page.GetCurrentUnit().Id, step);
        player.UnitProgression.Cheat_UnitStatXpLevel(page.GetCurrentUnit().Id, 99);
        page.OnApplyXpBook(page.SceneObject);
        // Only a short wait, as the flyout has to be still active when it is looked for.
        _world.Wait(0.2f);
        Assert.Equal(words, SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
        page.RefreshXp();
        // The bar itself says the same words at the last step, but not at steps 1 and 2, where
        // something can still be done.
        Assert.Equal(step == 99, page.GetInChildren<AnimatedUnitXpProgressBar>()[0].XpGained.Term == words);
    }

    /// <summary>Of those that are there and can be paid; where none is enough, or most of it would be lost, the largest one that is used whole.</summary>
    [Theory]
    [InlineData(8, true, true, 0), InlineData(3, true, true, 0), InlineData(30, true, true, 1), InlineData(154, true, true, 2), InlineData(400, true, true, 3), InlineData(400, true, false, 1)]
    [InlineData(5000, true, true, 4), InlineData(5000, false, true, 3), InlineData(5000, true, false, 1)]
    public void TheSmallestBookThatIsEnoughIsProposed(int missing, bool hasBest, bool isRich, int expected)
    {
        var page = Open(HeroDetailsPage.Ready, out var player);
        Teach(page.GetCurrentUnit(), missing, player);
        var books = player.consumablesProgression.GetAllXpBooks();
        // Teach left one book of each kind, so taking one away removes the largest altogether.
        if (!hasBest) player.consumablesProgression.AddXpBookLocally(books[^1].Id, -1);
        // Gold is exactly the price of the last book or of the second. With 400 missing this
        // decides between book 3, which is enough, and book 1, which is what can be paid. It has
        // to be set before the books open, since the proposal is made then.
        player.resourceProgression.SetResourceLocally(ResourceType.gold, books[isRich ? books.Count - 1 : 1].GetCost());
        page.OnOpenXpBooks();
        _world.Wait();
        AssertProposed(books[expected]);
    }

    [Theory, InlineData(8, 0), InlineData(5000, 1)]
    public void AChosenBookStaysForTheNextHeroUnlessHeWouldWasteIt(int missing, int expected)
    {
        var page = Open(HeroDetailsPage.Ready, out var player);
        Teach(page.GetCurrentUnit(), missing, player);
        var books = player.consumablesProgression.GetAllXpBooks();
        page.OnOpenXpBooks();
        // The second book is chosen by hand. Going to the next hero and back makes the page judge
        // that choice anew for the hero who was taught: with 5000 missing it stays, with 8 it
        // gives way to the smallest.
        page.HandleOnXpBookTapped(books[1]);
        page.OnNextHeroPressed();
        page.OnPreviousHeroPressed();
        _world.Wait();
        AssertProposed(books[expected]);
    }

    /// <summary>Leaves a hero only so much to learn, and the player one book of each kind.</summary>
    private static void Teach(IUnitModel hero, int missing, UserProgression player)
    {
        // Must come first: the experience that remains is counted for the current rarity, so
        // raising the hero after the next line would open more to learn.
        player.UnitProgression.Cheat_UnitStatProgressionIndex(hero.Id, 99);
        // If 10,000 remained and 8 were to be missing, 9,992 would be granted.
        player.UnitProgression.GrantXpLocally(hero.Id, hero.GetXp().RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity - missing);
        // The difference brings any amount to one: 5 gets -4, 0 gets +1.
        foreach (var book in player.consumablesProgression.GetAllXpBooks()) player.consumablesProgression.AddXpBookLocally(book.Id, 1 - book.GetAmount());
    }

    /// <summary>
    /// The proposed book is known by the price on the button that reads it. This holds for a single
    /// chosen book, and as long as no two kinds cost the same.
    /// </summary>
    private static void AssertProposed(IXpBookModel book) =>
        Assert.Contains(Taps.Buttons("UI/HeroDetailsScreen_ReadBooks_One").Single().GetInChildren<TextLabel>(), label => label.Text == Numbers.Write(book.GetCost()));

    /// <summary>Whoever does not want to lose any experience keeps the book, and finds the page behind the question.</summary>
    [Theory, InlineData(4, 1), InlineData(1, 2)]
    public void BooksCloseBeforeTheQuestionWhetherToWasteOne(int dear, int count)
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        var (hero, books) = (page.GetCurrentUnit(), player.consumablesProgression.GetAllXpBooks());
        // More than a new hero can learn.
        _world.Tap($"ButtonBook_{books[dear].Id}");
        // Starts at 1 because the tap on the book has already chosen one. One of the dearest kind
        // or two of the second both exceed what the new hero can learn.
        for (var i = 1; i < count; i++) _world.Tap("plus");
        var owned = books[dear].GetAmount();
        _world.Tap("UI/HeroDetailsScreen_ReadBooks_One");
        EventRouter.TapAt(Taps.Buttons("UI/UI_Message_Popup_Button_Okay").First().RectTransform.OnScreen().Center);
        _world.Wait();
        // Neither the level nor the number of books may have changed, as the question was answered
        // without reading.
        Assert.Equal((1, owned), (hero.GetXp().CurrentLevel.GetValue(), books[dear].GetAmount()));
        Assert.Empty(Taps.Buttons("UI/HeroDetailsScreen_ReadBooks_One"));
        // The books closed before the question was asked, so they have to be opened again. Reading
        // a small one, 5 - 1 = 4, shows that the page behind still works.
        _world.Tap("Books");
        _world.Tap($"ButtonBook_{books[0].Id}");
        _world.Tap("UI/HeroDetailsScreen_ReadBooks_One");
        Assert.Equal(4, books[0].GetAmount());
    }

    /// <summary>A pointer that rests on the sign for more learns why there are no more.</summary>
    [Theory, InlineData(0, 2, 2, "Gold"), InlineData(0, 9, 5, "All"), InlineData(1, 9, 2, "Enough")]
    public void AllBooksAreThoseThatCanBePaidAndHelp(int kind, int paid, int expected, string reason)
    {
        Open(HeroDetailsPage.Books, out var player);
        var book = player.consumablesProgression.GetAllXpBooks()[kind];
        // The gold pays for exactly this many. The count is held by the smallest of three bounds:
        // paid for 2 of 5, "Gold"; paid for 9 but 5 owned, "All"; paid for 9 but 2 teach the hero
        // all he can learn, "Enough".
        player.resourceProgression.SetResourceLocally(ResourceType.gold, paid * book.GetCost());
        _world.Tap($"ButtonBook_{book.Id}");
        _world.Tap("UI/HeroDetailsScreen_AllBooks");
        // The button shows the price of the whole pile, which tells how many were chosen.
        Assert.Contains(Taps.Buttons("UI/HeroDetailsScreen_ReadBooks_One").Single().GetInChildren<TextLabel>(), label => label.Text == Numbers.Write(expected * book.GetCost()));
        SceneObject.FindAll<Explanation>().First(it => it.SceneObject.Name == "plus" && it.ActiveAndEnabled).ShowAtRest();
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/HeroDetailsScreen_NoMoreBooks_" + reason);
    }

    [Fact]
    public void TheBackKeyClosesTheBooksBeforeThePage()
    {
        var page = Open(HeroDetailsPage.Books, out _);
        // The first press leaves the page open and the second hides it. The books are gone after
        // either.
        foreach (var isHidden in (bool[])[false, true])
        {
            page.HandleOnBackButtonPressed();
            _world.Wait();
            Assert.Equal((isHidden, false), (page.IsHidden(), Taps.Buttons("UI/HeroDetailsScreen_ReadBooks_One").Any()));
        }
    }

    /// <summary>Whoever taps on would read a dearer one.</summary>
    [Fact]
    public void AfterTheLastBookOfAKindNoOtherIsChosen()
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        var books = player.consumablesProgression.GetAllXpBooks();
        player.consumablesProgression.AddXpBookLocally(books[0].Id, 1 - books[0].GetAmount());
        _world.Tap($"ButtonBook_{books[0].Id}");
        // The one book of the chosen kind is taken off beforehand, so this is the sum that must
        // remain after both calls.
        var others = books.Sum(book => book.GetAmount()) - 1;
        // The first call reads the last book. The second finds none of its kind and must not fall
        // back on another.
        for (var i = 0; i < 2; i++) page.OnApplyXpBook(page.SceneObject);
        Assert.Equal((0, others), (books[0].GetAmount(), books.Sum(book => book.GetAmount())));
    }

    /// <summary>It belongs to whoever is seen, also after turning over.</summary>
    [Fact]
    public void AmmunitionIsCountedForMachinesOnly()
    {
        var menus = new HeroDetailsPage().Begin(HeroDetailsPage.New);
        var units = menus.Player.UnitProgression;
        // Unreleased units are searched too, and the first one that pays with ammunition is taken.
        var machine = units.GetUnit(units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: false, excludeMachinesOfWar: false).First(units.PaysWithAmmunition));
        // The unlock has to be pending before the call below can make the machine the player's
        // own.
        menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, machine.Id, 1);
        units.AscentOrEvolveOrUnlockUnit(machine.Id);
        // With just two in the list, the arrow to the right leads from the machine to the hero and
        // round to the machine again, as the loop expects.
        menus.navigation.ToHeroDetails([machine, units.GetUnlockedUnits().First(unit => !unit.IsMachineOfWar())], 0);
        _world.Wait();
        foreach (var isMachine in (bool[])[true, false, true])
        {
            Assert.Equal(isMachine, menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.MachinesOfWarAmmo));
            _world.Tap("right");
            _world.Wait();
        }
        // Each hall goes when the next one has come.
        Assert.Single(SceneObject.FindAll<Transform>(), it => it.SceneObject.Name == "Sanctum");
    }

    /// <summary>Only how far he is, not who he is or what he can do.</summary>
    [Fact]
    public void OfAnAnnouncedHeroTheShardsAreSeen()
    {
        var menus = new HeroDetailsPage().Begin(HeroDetailsPage.New);
        // A locked unit that needs shards is required, otherwise there would be no progress to
        // show.
        var hero = menus.Player.UnitProgression.GetAllUnits().First(unit => unit.IsLocked() && KalnHeroDetailsScreen.GetWayTo(unit, menus.Player).RequiredShardAmount > 0);
        menus.navigation.ToHeroDetails([new AnnouncedHero(hero)], 0);
        _world.Wait();
        var page = menus.heroDetails.Get()!;
        // The shards are there, while the description and the traits, which would tell who he is,
        // are not.
        Assert.Single(page.GetInChildren<HeroShardsProgressBar>());
        Assert.DoesNotContain(page.GetInChildren<Localize>(), text => text.Term == KalnLocalization.Units.UnitDescriptionTerm(hero.Id));
        Assert.Empty(page.GetInChildren<UnitTraitsWidget>());
    }

    /// <summary>Somebody with many books gives them to one hero after the other, past those who cannot read.</summary>
    [Fact]
    public void BooksStayOpenWhileHeroesChange()
    {
        var page = Open(HeroDetailsPage.Books, out var player);
        var first = page.GetCurrentUnit();
        _world.Tap($"ButtonBook_{player.consumablesProgression.GetAllXpBooks()[0].Id}");
        var own = player.UnitProgression.GetUnlockedUnits().Count;
        // As many steps back as there are own heroes lead past them to a locked one, which the
        // next assertion confirms.
        for (var i = 0; i < own; i++) page.OnPreviousHeroPressed();
        _world.Wait();
        Assert.True(page.GetCurrentUnit().IsLocked());
        Assert.Empty(Taps.Buttons("UI/HeroDetailsScreen_ReadBooks_One"));
        // One step more than before: with five heroes, 5 back and 6 forward end one beyond the
        // first. So the book must go to the second hero, and the first stays at level 1.
        for (var i = 0; i <= own; i++) page.OnNextHeroPressed();
        _world.Wait();
        _world.Tap("UI/HeroDetailsScreen_ReadBooks_One");
        Assert.True(page.GetCurrentUnit().GetXp().CurrentLevel.GetValue() > 1);
        Assert.Equal(1, first.GetXp().CurrentLevel.GetValue());
    }

    [Fact]
    public void WhoHasNoShardsToCollectWritesALetter()
    {
        var page = Open(HeroDetailsPage.Locked, out var player);
        // Borrowed as a place for SayWhereFrom to write to. What it says does not matter here,
        // only whether it returns true.
        var text = page.GetInChildren<Localize>(inactive: true)[0];
        // Gathers locked heroes for whom no location is known although SayWhereFrom has an answer.
        // The quotation marks belong to the searched text, so that an id which begins like a
        // longer one is not taken for it.
        List<string> byThemselves = [.. player.UnitProgression.GetAllUnits().Where(unit => unit.IsLocked() && player.whereToFindUtil.GetLocationsForRewardId(unit.Id, null).Count == 0
            && KalnHeroDetailsScreen.SayWhereFrom(text, player, unit)).Select(unit => $"\"hero_{unit.Id}\"")];
        var letters = File.ReadAllText(Path.Combine(ContentFolder.Of("server"), "letters.json"));
        // Without any such hero the next check would pass over nothing.
        Assert.NotEmpty(byThemselves);
        Assert.All(byThemselves, hero => Assert.Contains(hero, letters, StringComparison.Ordinal));
    }

    /// <summary>Whoever reads it beside several heroes would look for the second piece.</summary>
    [Fact]
    public void OnePieceIsReadyForOneHeroOnly()
    {
        Open(HeroDetailsPage.New, out var player);
        var units = player.UnitProgression.GetUnlockedUnits().Take(3).ToList();
        // Enough experience that the levels do not keep the places closed, and only the single
        // piece decides.
        foreach (var unit in units) player.UnitProgression.GrantXpLocally(unit.Id, 50_000);
        // Distinct counts a piece once per hero, so a count above 1 means several heroes and not
        // one who needs it twice. A piece that can be crafted is left out, because it could be
        // ready without being owned.
        var shared = units.SelectMany(unit => unit.GetUpgrades().Select(it => it.UpgradeId!).Distinct()).GroupBy(it => it).First(it => it.Count() > 1 && !player.UpgradeProgression.IsCraftable(it.Key)).Key;
        player.UpgradeProgression.AddUpgradeLocally(shared, 1 - player.UpgradeProgression.GetAmount(shared));
        var open = LevelGains.FindOpen(units, player);
        // Several heroes have a place for the piece, but as one is owned, only one place may call
        // it ready.
        Assert.Equal(1, open.Values.Sum(places => places.Count(place => place.IsReady && place.Upgrade.Id == shared)));
        // The heroes who go without the piece keep their own entries.
        Assert.Equal(units.Count, open.Count);
    }

    /// <summary>A level by itself raises no value: it is celebrated for what can be done with it, and for nothing else.</summary>
    [Fact]
    public void ALevelIsWorthWhatItOpens()
    {
        var unit = Open(HeroDetailsPage.New, out var player).GetCurrentUnit();
        // Both are taken before experience is granted, so that the raised hero can be compared
        // with them.
        var (level, values) = (unit.GetXp().CurrentLevel, Values());
        Assert.True(LevelGains.Find(unit, player, level, level + 1).HasAbility);
        // Exactly the experience of one level, which brings the hero to level + 1.
        player.UnitProgression.GrantXpLocally(unit.Id, unit.GetXp().MaxXpForLevel);
        Assert.Equal(values, Values());

        // Nothing is there that an ability takes.
        var gains = LevelGains.Find(unit, player, level, level + 1);
        Assert.False(gains.HasAbility);
        // Worked out from the level that each upgrade asks for. The gains must name the same
        // upgrades in the same order.
        var opened = unit.GetUpgrades().FindAll(upgrade => unit.GetUpgradeLevelRequirement(upgrade.Index) == level + 1);
        Assert.Equal(opened.Select(upgrade => upgrade.UpgradeId), gains.Upgrades.Select(place => place.Upgrade.Id));
        // From a level to itself nothing is gained, so there is nothing to celebrate.
        Assert.False(LevelGains.Find(unit, player, level + 1, level + 1).IsUseful);

        // The rest of the rank opens with the third level, and then only the next rank has more.
        Assert.Equal(level + 2, LevelGains.FindNext(unit, player).Level);
        // Asked across two levels, it names the one that opens something, not the last one
        // reached.
        Assert.Equal(level + 2, LevelGains.Find(unit, player, level + 1, level + 3).Level);
        player.UnitProgression.GrantXpLocally(unit.Id, 50);
        Assert.False(LevelGains.FindNext(unit, player).IsUseful);

        (int, int, int) Values() => unit.GetStats() is var stats ? (stats.Health, stats.Damage, stats.FixedArmor) : default;
    }

    [Theory, InlineData(ItemSlot.Slot1, true), InlineData(ItemSlot.Slot3, false)]
    public void OnlyAnOpenPlaceLeadsToItems(ItemSlot slot, bool isOpen)
    {
        var page = Open(HeroDetailsPage.New, out _);
        // The slot serves as an index, so the widgets must come in the order of the enum.
        EventRouter.TapAt(page.GetInChildren<UnitItemSlotWidget>()[(int)slot].RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.Equal(isOpen, SceneObject.FindAll<ItemEquipmentPopup>().Any(it => !it.IsHidden()));
    }

    [Fact]
    public void AllUpgradesLeadToTheNextRank()
    {
        var page = Open(HeroDetailsPage.Rank, out _);
        var unit = page.GetCurrentUnit();
        _world.Tap("UI/HeroDetailsScreen_Promote");
        // Not the whole sequence: it has to be still running when it is hidden below.
        _world.Wait(2);
        // What shows it goes on where it was, whatever hid it.
        var sequence = page.GetInChildren<HeroDetailsScreenPromotionSequence>()[0].SceneObject;
        // Switching it off and on stands for something covering the page. If it began anew or
        // stopped, it would not have switched itself off after two more seconds.
        sequence.SetActive(false);
        sequence.SetActive(true);
        _world.Wait(2);
        Assert.False(sequence.ActiveSelf);
        Assert.Equal(1, unit.GetRank());
        Assert.Empty(Taps.Buttons("UI/HeroDetailsScreen_Promote"));
        // The new rank begins with no upgrade applied, so the first one is what opens.
        Assert.Equal(unit.GetUpgrades()[0], page.Debug_OpenFirstUnappliedUpgrade());
    }

    [Theory, InlineData(HeroDetailsPage.Rank, false), InlineData(HeroDetailsPage.RankAndStar, true)]
    public void AStarThatIsReadyDoesNotWaitForTheRank(string state, bool isReady)
    {
        Open(state, out _);
        // The rank can be taken in both states. The button for the star has to appear beside it,
        // not after it.
        Assert.Equal((true, isReady), (Taps.Buttons("UI/HeroDetailsScreen_Promote").Any(), Taps.Buttons("UI/HeroDetailsScreen_PromoteHeroButton").Any()));
    }

    [Fact]
    public void TheNextStarTellsWhatIsStillMissing()
    {
        var page = Open(HeroDetailsPage.New, out var player);
        var costs = page.GetCurrentUnit().GetUnitProgressionChangeCosts()!;
        var shards = costs.Find(cost => cost.Category == ResourceCategory.Shards);
        // Adds just what is needed, so that the label reads the same number twice.
        player.resourceProgression.AddResourceLocally(shards.Category, shards.Id!, shards.Amount);
        player.resourceProgression.SetResourceLocally(ResourceType.gold, 0);
        // Gold and shards were changed without the page's doing, so its costs have to be written
        // again.
        page.RefreshEvolveCosts();
        Assert.Equal((Theme.Color("green+25"), Theme.Color("enemy+35")), (ColorOf(shards.Amount, shards.Amount), ColorOf(0, costs.Find(cost => cost.GetResourceType() == ResourceType.gold).Amount)));

        // Finds the label by its whole text, owned and needed, so a wrong number fails as surely
        // as a wrong colour.
        Color ColorOf(int owned, int needed) => page.GetInChildren<TextLabel>().First(label => label.Text == $"{Numbers.Write(owned)}/{Numbers.Write(needed)}").Color;
    }

    [Fact]
    public void ShardsBringAStar()
    {
        var page = Open(HeroDetailsPage.Ready, out _);
        // The stars are noted as a number before the tap, because the unit itself changes.
        var (unit, stars) = (page.GetCurrentUnit(), page.GetCurrentUnit().GetCurrentStarLevel());
        _world.Tap("UI/HeroDetailsScreen_PromoteHeroButton");
        Assert.Equal(stars + 1, unit.GetCurrentStarLevel());
    }

    [Fact]
    public void TokensRaiseAnAbilityAsLongAsThereAreAny()
    {
        var unit = Open(HeroDetailsPage.Ability, out _).GetCurrentUnit();
        _world.Tap("UI/HeroDetailsScreen_UpgradeAbility");
        Assert.Equal(2, unit.GetPrimaryAbility().Level.GetValue());
        // The next level costs more than is there.
        _world.Tap("UI/HeroDetailsScreen_UpgradeAbility");
        Assert.Equal(2, unit.GetPrimaryAbility().Level.GetValue());
        // Instead of raising the ability, the second tap has to show where more can be found.
        Assert.NotEmpty(Taps.Buttons("UI/WhereToFind_Go"));
    }
}

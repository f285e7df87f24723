/*
 * Checks that keys and mouse do what fingers do: enter and the selection, forms, lists and
 * sliders, cards of a resting mouse, and the size of the first window. The key tests join
 * GoldButton.Update to the end of the frame, build a small page with Pieces and send keys down and
 * up with steps between, since input takes effect as frames go by. Buttons there usually add their
 * names to a string or a count, which then tells what was pressed and how often.
 */
using System.Numerics;
using Draw;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Mouse and keyboard are the fingers of a desktop.</summary>
public class DesktopTests
{
    /// <summary>
    /// Marks a layer as a tip. GoldButton is to look through such a cover, while the same card
    /// without it blocks the key.
    /// </summary>
    private sealed class Tip : BaseTooltip
    {
        protected override Vector2 ContentSize => default;

        // It has no card to place.
        protected override void OnLateFrame() { }
    }

    /// <summary>
    /// Counts as open from the start and builds nothing, so the tests fill it with the buttons they
    /// need.
    /// </summary>
    private sealed class SamplePopup : PanelPopup
    {
        public override bool IsHidden() => false;
        protected override void Build() { }
    }

    /// <summary>One is pressed, also under a tip; with two the player has to choose, what is covered cannot be meant, and a text needs its keys itself. No key spends what pays for more than battles, nor does what cannot be undone.</summary>
    [Theory, InlineData(1, "", false, 1), InlineData(2, "", false, 0), InlineData(1, "Popup", false, 0), InlineData(1, "Tip", false, 1), InlineData(1, "", true, 0), InlineData(1, "TapsOnly", false, 0)]
    [InlineData(1, "gems", false, 0), InlineData(1, "raidTicket", false, 0), InlineData(1, "gold", false, 0), InlineData(1, "guildWarToken", false, 0), InlineData(2, "gems", false, 1), InlineData(1, "Irrevocable", false, 0)]
    public void EnterPressesTheOneGoldButton(int gold, string cover, bool isTyping, int pressed)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var layer = Pieces.Layer("Page");
        var count = 0;
        for (var i = 0; i < 3; i++)
            Pieces.At(Shape.New<Button>($"{i}", i < gold ? "button.primary" : "button", layer), Align.LowerCenter, 0, 100 + i * 200, 300, 100).Clicked.Add(() => count++);
        // At least one button is gold in each row, so the first is a gold one.
        var first = layer.GetInChildren<Button>()[0];
        // The word names either one of two marks, or a resource that pays for a button, or else a
        // card laid over the page, and is tried in this order.
        if (cover == "TapsOnly") layer.Add<TapsOnly>();
        else if (cover == "Irrevocable") first.SceneObject.Add<Irrevocable>();
        else if (Enum.TryParse(cover, out ResourceType price))
        {
            // The button with a price takes the place of the first gold one, which is hidden
            // below. With two gold ones the other remains, and as the dear one is no rival to it,
            // enter presses once.
            var buys = CostButton.Create("Buy", "button.primary", layer, () => count++);
            buys.Show(Cost.Of(price, 5));
            Pieces.At(buys, Align.LowerCenter, 0, 100, 300, 100);
            first.SceneObject.SetActive(false);
        }
        else if (cover != "")
        {
            var card = Pieces.At(Shape.New<Image>(cover, "card", Pieces.Layer(cover, 2)), Align.LowerCenter, 0, 0, 200, 900);
            // Only what catches touches covers what lies below. The card is 900 high and stands on
            // the lower edge, so it reaches over the buttons.
            card.RaycastTarget = true;
            // The mark goes on the layer that holds the card, so the card belongs to a tip as a
            // whole.
            if (cover == "Tip") card.Transform.Parent!.SceneObject.Add<Tip>();
        }
        world.Step();
        // Opened one frame after the page was built and one before the key, so enter already
        // belongs to the text.
        if (isTyping) Pieces.At(Shape.New<InputField>("Name", "input", layer), Align.UpperCenter, 0, 0, 300, 80).Activate();
        world.Step();
        foreach (var isDown in (bool[])[true, false])
        {
            Devices.Simulate(Key.Enter, isDown);
            world.Step();
        }
        Assert.Equal(pressed, count);
    }

    /// <summary>What costs something is only paid by whoever has seen what he presses: "e" is enter, "t" tab, and "." the time to look. Gems are paid only where the player went by himself. Green buttons give something where there is no gold one.</summary>
    [Theory, InlineData("gold", "e", "gold"), InlineData("token", "e", ""), InlineData("token", "eeeeee", ""), InlineData("token", "e.e.e.e", ""), InlineData("token", "e.te", "token"), InlineData("energy", "e", ""), InlineData("energy", "e.e", ""), InlineData("energy", "te", "energy"), InlineData("gems", "e", ""), InlineData("gems", "eeeeee", ""), InlineData("gems", "e.e.e.e", ""), InlineData("gems", "t.e", "gems"), InlineData("green,green", "e.e", "green"), InlineData("green", "e", "green")]
    [InlineData("green,gold", "e", "gold"), InlineData("green,gift", "e", ""), InlineData("green,gift", "e.e", "gift"), InlineData("gift", "e", "gift"), InlineData("green,gems", "e", "green"), InlineData("token,green", "e.te", "token")]
    public void EnterCostsNothingByMistake(string buttons, string keys, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var pressed = "";
        var popup = Pieces.Layer("Page").Add<SamplePopup>();
        var y = 0;
        foreach (var name in buttons.Split(','))
        {
            // Gold, token, energy and gems look alike as gold buttons and differ by the price set
            // below; a gift looks plain and is told by its mark.
            var button = CostButton.Create(name, name switch { "green" => "button.green", "gift" => "button", _ => "button.primary" }, popup, () => pressed += name);
            // Gold, green and gift get an empty price, so they cost nothing.
            button.Show(name switch { "energy" => [Cost.Energy(5)], "token" => [Cost.Of(ResourceType.guildWarToken, 1)], "gems" => [Cost.Of(ResourceType.gems, 5)], _ => [] });
            if (name == "gift") button.SceneObject.Add<GivesSomething>();
            // The first button named stands lowest, the next ones 150 higher each.
            Pieces.At(button, Align.LowerCenter, 0, 100 + 150 * y++, 300, 100);
        }
        // One second in which the page may be seen before the first key, which is why a button
        // that costs nothing goes at the first enter.
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        foreach (var key in keys)
            if (key == '.') for (var i = 0; i < 20; i++) world.Step(1 / 30f);
            else
                foreach (var isDown in (bool[])[true, false])
                {
                    Devices.Simulate(key == 't' ? Key.Tab : Key.Enter, isDown);
                    // Three frames down and three up make a fifth of a second for a key. "eeeeee"
                    // thus hammers for 1.2 seconds without a pause, while a "." adds 20 frames to
                    // look.
                    for (var i = 0; i < 3; i++) world.Step(1 / 30f);
                }
        // A second press would add the name again, so this also checks that nothing is paid twice:
        // "e.te" must give one "token".
        Assert.Equal(expected, pressed);
    }

    /// <summary>What has gone leaves the selection to what stands there now, though nothing dear is pressed and no battle begun before the player has seen that, and a list that is filled again does not carry it away.</summary>
    [Theory, InlineData("gone", "B"), InlineData("dear", ""), InlineData("a battle", ""), InlineData("swapped", "B"), InlineData("", "A")]
    public void TheSelectionStaysWhereItWas(string change, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (popup, pressed) = (Pieces.Layer("Page").Add<SamplePopup>(), "");
        List<Button> rows = [.. new[] { "A", "B", "C" }.Select((name, i) =>
        {
            // Row i gets slot i from above, and the name is added when it is pressed.
            var row = Place(Shape.New<Button>(name, "button", popup), i);
            row.Clicked.Add(() => pressed += name);
            return row;
        })];
        Step(30);
        // The first key selects the first row, A, as the case without a change shows.
        Press(Key.Tab);
        // The marks are set before A goes, so B already has them when the selection comes to it.
        if (change == "dear") rows[1].SceneObject.Add<Irrevocable>();
        if (change == "a battle") rows[1].SceneObject.Add<ChosenFirst>();
        if (change is "gone" or "dear" or "a battle")
        {
            // A goes away, and the others move up by one: B now lies exactly where A was selected.
            EngineObject.Destroy(rows[0].SceneObject);
            Place(rows[1], 0);
            Place(rows[2], 1);
        }
        else if (change == "swapped")
        {
            // Nobody goes away here, but A moves to the end. The selection must stay in the first
            // slot, where B stands now, and not follow A.
            Place(rows[0], 2);
            Place(rows[1], 0);
            Place(rows[2], 1);
        }
        // Half a second for the selection to settle, after which a marked row must still refuse
        // the key.
        Step(15);
        Press(Key.Enter);
        Assert.Equal(expected, pressed);

        // Slots are 110 apart for rows of 100, so a row that moves takes the very place of the one
        // before it.
        static Button Place(Button row, int i) => Pieces.At(row, Align.UpperCenter, 0, -200 - 110 * i, 400, 100);

        // Goes down and up with three frames after each, so two calls count as two presses.
        void Press(Key key)
        {
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                Step(3);
            }
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }

    /// <summary>The first key shows where one stands: at the gold button. Whoever goes on from there means what he chooses, also where it cannot be undone, until the mouse takes over.</summary>
    [Theory, InlineData("Tab", "1"), InlineData("Tab,Down", "2"), InlineData("Down,Up", "0"), InlineData("Tab,Tab", "2"), InlineData("Tab,Tab,Tab", "0"), InlineData("Tab,Right", "1"), InlineData("Tab,Down,Mouse", "1")]
    [InlineData("Tab,Enter", "11"), InlineData("Tab,Down,Enter", "2")]
    public void TabAndArrowsLeadFromButtonToButton(string keys, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (layer, pressed) = (Pieces.Layer("Page"), "");
        for (var i = 0; i < 3; i++)
        {
            // A name for this pass alone: the handler below runs after the loop, when i itself
            // would be 3.
            var name = $"{i}";
            var button = Pieces.At(Shape.New<Button>(name, i == 1 ? "button.primary" : "button", layer), Align.UpperCenter, 0, -100 - i * 200, 300, 100);
            button.Clicked.Add(() => pressed += name);
            // The outer two can't be undone, so enter presses them only if the keys have led
            // there, while the gold one in the middle needs no choice.
            if (i != 1) button.SceneObject.Add<Irrevocable>();
        }
        world.Step();
        // An enter is added to each row, so "Tab,Enter" presses twice and gives "11".
        // "Tab,Tab,Tab" goes 1, 2 and round to 0.
        foreach (var key in keys.Split(',').Append("Enter"))
        {
            // The pointer goes to a corner without buttons. That alone ends the choice made by
            // keys, so enter falls back to the gold button, though "Down" had led to 2.
            if (key == "Mouse") Devices.MovePointer(new(3, 3));
            foreach (var isDown in (bool[])[true, false])
            {
                if (Enum.TryParse(key, out Key typed)) Devices.Simulate(typed, isDown);
                world.Step();
            }
        }
        Assert.Equal(expected, pressed);
    }

    /// <summary>A page has many words that explain themselves, and whoever takes the keys wants to do something.</summary>
    [Theory, InlineData(Key.Tab, "B"), InlineData(Key.Down, "B")]
    public void KeysComeToWordsLast(Key key, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (layer, pressed) = (Pieces.Layer("Page"), "");
        // A lies at the top and B far below it, with the words between them, so the nearest thing
        // below A would be the words.
        foreach (var (name, y) in new[] { ("A", -100), ("B", -400) }) Pieces.At(Shape.New<Button>(name, "button", layer), Align.UpperCenter, 0, y, 300, 100).Clicked.Add(() => pressed += name);
        Pieces.At(Pieces.Text("Words", "body", layer), Align.UpperCenter, 0, -250, 300, 60).Explain("Words");
        world.Step();
        // The tab at the front only shows the selection, at A. The key in question then has to
        // pass over the words to B, which enter presses.
        foreach (var typed in (Key[])[Key.Tab, key, Key.Enter])
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(typed, isDown);
                world.Step();
            }
        Assert.Equal(expected, pressed);
    }

    /// <summary>Above the last button of a line stands another one, whose middle lies a little further to the right.</summary>
    [Theory, InlineData("Right", "B"), InlineData("Up", "C"), InlineData("Left", "A")]
    public void ArrowsStayInTheirLine(string key, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (layer, pressed) = (Pieces.Layer("Page"), "");
        // A and B share a line, and C lies 200 above them with its middle 40 to the right of B's.
        foreach (var (name, x, y, width) in new[] { ("A", -200, -300, 150), ("B", 0, -300, 150), ("C", 40, -100, 60) })
        {
            var button = Pieces.At(Shape.New<Button>(name, "button", layer), Align.UpperCenter, x, y, width, 80);
            button.Clicked.Add(() => pressed += name);
            // The first tab begins here instead of at another button, so the arrow is tested from
            // B.
            if (name == "B") button.SceneObject.Add<KeysBeginHere>();
        }
        world.Step();
        foreach (var typed in (Key[])[Key.Tab, Enum.Parse<Key>(key), Key.Enter])
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(typed, isDown);
                world.Step();
            }
        // Right finds nothing further along the line and stays at B, although C's middle lies to
        // the right. Up may go to C.
        Assert.Equal(expected, pressed);
    }

    /// <summary>Up and down go on to what else there is. Enter is a tap elsewhere, and changes nothing here.</summary>
    [Theory, InlineData("Tab,Right,Right", 0.7f), InlineData("Tab,Left,Enter", 0.4f), InlineData("Tab,Down,Right", 0.5f), InlineData("Tab,Down,Up,Left", 0.4f)]
    public void ArrowsMoveASlider(string keys, float expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var layer = Pieces.Layer("Page");
        var slider = Pieces.At(Shape.New<Slider>("Music", "slider", layer), Align.UpperCenter, 0, -100, 300, 100);
        // An arrow moves it by a tenth: twice right gives 0.7, once left 0.4.
        slider.Value = 0.5f;
        // Somewhere for down to go. In "Tab,Down,Right" the last arrow meets this button, so the
        // slider keeps 0.5; with an up between, it moves again.
        Pieces.At(Shape.New<Button>("Below", "button", layer), Align.UpperCenter, 0, -300, 300, 100);
        world.Step();
        foreach (var key in keys.Split(',').Select(Enum.Parse<Key>))
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                world.Step();
            }
        // Tenths have no exact form as floats, hence the small tolerance.
        Assert.Equal(expected, slider.Value, 0.001f);
    }

    /// <summary>Whatever a mouse can change, keys can, too. Escape gives up what is being chosen or written.</summary>
    [Theory, InlineData("Tab,Enter,Max,Tab,Kin,Tab,Enter,Down,Enter,Tab,Enter", "Max|Kin|2|True"), InlineData("Tab,Down,Enter,Kin,Tab,Tab,Enter,Enter", "|Kin|1|False")]
    [InlineData("Tab,Enter,Max,Escape,Down,Down,Enter,Down,Escape,Down,Enter", "||1|True")]
    public void KeysFillInAForm(string keys, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (layer, gaveUp) = (Pieces.Layer("Page"), 0);
        // Joined after GoldButton, so it looks when that has had its turn. An escape that closes a
        // field or a choice has to be used up by then, or a page below would close as well.
        world.FrameEnded += () => gaveUp += Devices.KeyPressed(Key.Escape) ? 1 : 0;
        var texts = Enumerable.Range(0, 2).Select(i => Pieces.At(Shape.New<InputField>($"{i}", "input", layer), Align.UpperCenter, 0, -100 - i * 100, 300, 80)).ToList();
        var choice = Pieces.At(Shape.New<Dropdown>("Choice", "input", layer), Align.UpperCenter, 0, -300, 300, 80);
        choice.Options.AddRange(["a", "b", "c"]);
        // Begins in the middle, so that both a move by one and an unchanged choice can be told
        // from the first entry.
        choice.Index = 1;
        var toggle = Pieces.At(Shape.New<Toggle>("On", "toggle", layer), Align.UpperCenter, 0, -400, 80, 80);
        world.Step();
        foreach (var key in keys.Split(','))
            foreach (var isDown in (bool[])[true, false])
            {
                // Words that name a key are pressed and let go; others, such as "Max", are written
                // once, in the pass for down.
                if (Enum.TryParse(key, out Key typed)) Devices.Simulate(typed, isDown);
                else if (isDown) Devices.Simulate(key);
                world.Step();
            }
        // In the first row tab leads from an open field into the next, which takes "Kin" without
        // an enter, and down moves the choice from 1 to 2. In the third, escape drops "Max" and
        // leaves the choice at 1.
        Assert.Equal((expected, 0), ($"{texts[0].Text}|{texts[1].Text}|{choice.Index}|{toggle.On}", gaveUp));
    }

    /// <summary>What waits below the edge of a list comes before what stands below the list. What the list can't bring into sight is passed over.</summary>
    [Theory, InlineData(Key.Tab, "012345AB0"), InlineData(Key.Down, "012345A")]
    public void KeysGoThroughAListFirst(Key key, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var (layer, pressed) = (Pieces.Layer("Page"), "");
        // 250 high with rows of 100 and gaps of 10, so two rows and a strip of the third are in
        // sight and the others have to be scrolled to.
        var list = Pieces.Column(Pieces.At(Shape.New<ScrollRect>("List", "", layer), Align.UpperCenter, 0, -100, 600, 250), 10);
        // Cuts off what reaches beyond the list, so rows outside it are really out of sight.
        list.Parent!.SceneObject.Add<RectMask>();
        for (var i = 0; i < 6; i++) Add($"{i}", Shape.New<Button>("Row", "button", list).Size(600, 100));
        // Hangs in the third row but 1000 to the side, where scrolling up and down can't bring it
        // into sight. Its X must not turn up in what was pressed.
        Add("X", Pieces.At(Shape.New<Button>("Aside", "button", list.Transform.Cast<Transform>().ElementAt(2)), Align.MiddleCenter, 1000, 0, 300, 80));
        // The list ends at 350 from above, so A and B stand side by side just below it, where they
        // lie nearer to the visible rows than the hidden ones do.
        Add("A", Pieces.At(Shape.New<Button>("A", "button", layer), Align.UpperCenter, -160, -370, 300, 80));
        Add("B", Pieces.At(Shape.New<Button>("B", "button", layer), Align.UpperCenter, 160, -370, 300, 80));
        for (var i = 0; i < 3; i++) world.Step();
        // One move and one enter for each expected letter. The first move only shows the selection
        // at 0; with tab the ninth comes round to 0 again, while down ends at A.
        foreach (var typed in Enumerable.Repeat((Key[])[key, Key.Enter], expected.Length).SelectMany(static it => it))
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(typed, isDown);
                world.Step();
            }
        Assert.Equal(expected, pressed);

        void Add(string name, Button button) => button.Clicked.Add(() => pressed += name);
    }

    /// <summary>Whoever has marked a strike wants to strike, not to end the turn; but a menu over the board has the key.</summary>
    [Theory, InlineData(true, true, "mark"), InlineData(true, false, "button"), InlineData(false, true, "button")]
    public void EnterConfirmsAWaitingMarkFirst(bool isShown, bool isFree, string expected)
    {
        using var world = GameWorld.Open();
        world.FrameEnded += new GoldButton().Update;
        var pressed = "";
        Pieces.At(Shape.New<Button>("End", "button.primary", Pieces.Layer("Page")), Align.LowerCenter, 0, 100, 300, 100).Clicked.Add(() => pressed += "button");
        var mark = new SceneObject("Mark").Add<GoldMark>();
        // The answer tells whether the mark has used the key. When it is false, as with a menu
        // over the board, enter goes on to the gold button.
        mark.Confirm = () =>
        {
            if (isFree) pressed += "mark";
            return isFree;
        };
        // A mark that isn't shown is not asked, even if it could strike.
        mark.SceneObject.SetActive(isShown);
        world.Step();
        foreach (var isDown in (bool[])[true, false])
        {
            Devices.Simulate(Key.Enter, isDown);
            world.Step();
        }
        Assert.Equal(expected, pressed);
    }

    /// <summary>Whoever clicks into a field types at once, also on a machine that is slower than the hand.</summary>
    [Fact]
    public void TheFirstLetterFindsTheFieldOpen()
    {
        using var world = GameWorld.Open();
        var field = Pieces.At(Shape.New<InputField>("Name", "input", Pieces.Layer("Page")), Align.MiddleCenter, 0, 0, 300, 80);
        world.Step();
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended]) Devices.Simulate(new Finger(Finger.LeftButton, field.RectTransform.OnScreen().Center, phase));
        // Press, release and letters come before the next frame, as on a slow machine. The letters
        // have to wait until the click has opened the field, or the first would be lost.
        Devices.Simulate("Max");
        for (var i = 0; i < 4; i++) world.Step();
        Assert.Equal("Max", field.Text);
    }

    [Theory, InlineData(1920, 1080), InlineData(1080, 1920), InlineData(3440, 1440), InlineData(1280, 1024)]
    public void TheFirstWindowHasTheShapeOfTheScreen(int width, int height)
    {
        var size = LastWindow.ChooseFirst(new(width, height));
        // An upright screen gets an upright window, a wide one a wide window.
        Assert.Equal(width > height, size.X > size.Y);
        // Smaller than the screen both ways, but more than two fifths of its area: for 1920 by
        // 1080 that is over 829440 pixels.
        Assert.True(size.X < width && size.Y < height && size.X * size.Y > width * height * 0.4f);
    }

    /// <summary>A card without words to follow or faces to scroll to goes as soon as the mouse leaves what it explains.</summary>
    [Theory, InlineData(TooltipsPage.Unit, true), InlineData(TooltipsPage.Many, true), InlineData(TooltipsPage.Numbers, false)]
    public void AMouseCanFollowTheWordsOfACard(string state, bool leadsOn)
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var tooltips = (TooltipManager)new TooltipsPage().Begin(state).TooltipManager;
        world.Step();
        // Puts away what the page itself may have opened, so that the card below comes from the
        // mouse.
        tooltips.HideCurrentTooltips(false);
        var sign = SceneObject.FindAll<Explanation>().First(it => it.ActiveAndEnabled);
        var place = sign.Get<RectTransform>()!.OnScreen().Center;
        Rest(place);
        var area = tooltips.GetCurrentTooltip()!.GetInChildren<Image>()[0].RectTransform.OnScreen();
        var card = area.Center;
        // Any other card leaves a press to what lies below it, and so does this one beside its words.
        Assert.Equal(leadsOn, Enumerable.Range(0, 900).Any(i => IsOnCard(area.Min + area.Size * new Vector2(i % 30, i / 30) / 30)));
        // A pixel inside the corner there are no words, so a press there goes through the card
        // even if it leads on.
        Assert.False(IsOnCard(area.Min + Vector2.One));
        // The mouse goes from the sign onto the card. It stays only if there is something on it to
        // reach.
        Rest(card);
        Assert.Equal(leadsOn, tooltips.IsAnyTooltipOpen());
        Rest(Vector2.One);
        Assert.False(tooltips.IsAnyTooltipOpen());

        // No card stands between the mouse and the gold button.
        var gold = Pieces.At(Shape.New<Button>("Gold", "button.primary", sign.SceneObject), Align.MiddleCenter, 0, 0, 9000, 9000);
        // It is large enough to lie under the card wherever that opens, and is kept away until a
        // card is open.
        gold.SceneObject.SetActive(false);
        Rest(place);
        Assert.True(tooltips.IsAnyTooltipOpen());
        gold.SceneObject.SetActive(true);
        Devices.MovePointer(card);
        // One frame is enough here: the card must go at once and not after a time of rest.
        world.Step(1 / 30f);
        Assert.False(tooltips.IsAnyTooltipOpen());
        // Taken away again, as the stages below need the sign to be reached.
        gold.SceneObject.SetActive(false);

        // What comes to lie below a mouse that does not move was not asked.
        sign.SceneObject.SetActive(false);
        Devices.MovePointer(place);
        // The pointer arrives while the sign is away, and the sign appears only after this frame.
        // In the second that follows the mouse doesn't move.
        world.Step(1 / 30f);
        sign.SceneObject.SetActive(true);
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        Assert.False(tooltips.IsAnyTooltipOpen());

        // Nor does a hand ask that trembles where it has clicked.
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended]) Devices.Simulate(new Finger(Finger.LeftButton, place, phase));
        for (var i = 0; i < 4; i++) world.Step(1 / 30f);
        // The click may have opened a card itself. It is closed, so that only the trembling of two
        // pixels could open one.
        tooltips.HideCurrentTooltips(false);
        Rest(place + new Vector2(2, 0));
        Assert.False(tooltips.IsAnyTooltipOpen());
        // Going far away ends the stillness after the click, so that resting on the sign asks
        // again.
        Rest(Vector2.One);

        // What is put away while the mouse rests on it has no place any more.
        Rest(place + Vector2.One);
        Assert.True(tooltips.IsAnyTooltipOpen());
        // Taken out of the page while its card is open. Moving away must still close the card,
        // though the sign no longer lies anywhere on the screen.
        sign.Transform.SetParent(null, false);
        Rest(Vector2.One);
        Assert.False(tooltips.IsAnyTooltipOpen());

        // The caller tries 900 points of a grid of 30 by 30: i % 30 is the column and i / 30 the
        // row, so i = 65 lies 5/30 across and 2/30 up the card.
        static bool IsOnCard(Vector2 at) => EventRouter.RaycastAll(at).Any(hit => hit.GetInParents<BaseTooltip>() != null);

        // A second without a move, which is long enough to count as resting.
        void Rest(Vector2 at)
        {
            Devices.MovePointer(at);
            for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        }
    }

    /// <summary>Also after a click, as long as the mouse stays there.</summary>
    [Fact]
    public void PostersWaitWhileTheMouseIsNear()
    {
        using var world = GameWorld.Open();
        var opened = "";
        var posters = Pieces.At(PointOfInterestCarousel.Create(Pieces.Layer("Posters")), Align.MiddleCenter, 0, 0, 400, 200);
        world.Step();
        posters.Show([.. ((string[])["first", "second", "third"]).Select(name => new PointOfInterest(name, "", null, "epic", () => null, () => opened += name))]);
        var place = posters.RectTransform.OnScreen().Center;
        Devices.MovePointer(place);
        // Ten seconds of waiting before each of two clicks. If the posters went on under the
        // mouse, or after the first click, another name would be opened.
        for (var click = 0; click < 2; click++)
        {
            for (var i = 0; i < 300; i++) world.Step(1 / 30f);
            foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended]) Devices.Simulate(new Finger(Finger.LeftButton, place, phase));
        }
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
        Assert.Equal("firstfirst", opened);
        Devices.MovePointer(Vector2.One);
        // Five seconds after the mouse has gone the posters have moved on by one.
        for (var i = 0; i < 150; i++) world.Step(1 / 30f);
        // Taps without bringing the pointer back, which would count as being near again.
        EventRouter.TapAt(place);
        Assert.Equal("firstfirstsecond", opened);
    }

    /// <summary>Most of a button may be covered by its price, which has a name of its own.</summary>
    [Fact]
    public void AGreyButtonTellsAMouseWhy()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Numbers).TooltipManager;
        world.Step();
        tooltips.HideCurrentTooltips(false);
        // The button asks for the reason through a function, so setting this to null later changes
        // what it tells without building it anew.
        string? why = "UI/MoW_Event_BPP_Flyout_NotReached";
        var button = CostButton.Create("UI/BattlePreviewPopup_Raid", "button.off", SceneObject.FindAll<Explanation>().First(it => it.ActiveAndEnabled).Transform.Parent!, () => { });
        Pieces.At(button, Align.MiddleCenter, 0, 0, 400, 140).TellWhyNot(() => why);
        button.Show(Cost.Of(ResourceType.raidTicket, 1));
        world.Step();
        // The button explains itself, too, so the price is the explanation that sits on another
        // object within it. Pointing at its middle tests the place where both could answer.
        var price = button.GetInChildren<Explanation>().First(it => it.SceneObject != button.SceneObject).RectTransform.OnScreen().Center;
        // While there is a reason, it goes before the name of the price, which is told only when
        // the reason is gone.
        Assert.Equal(Say(why), Read());
        why = null;
        Assert.Equal(Say("Resources/raidTicket_One"), Read());

        static string Say(string term) => Terms.TryGet(term, out var text) ? text : "";

        // Goes to the corner first, so that the card from the last reading closes and a new one is
        // made with the present reason.
        string Read()
        {
            foreach (var at in (Vector2[])[Vector2.One, price])
            {
                Devices.MovePointer(at);
                for (var i = 0; i < 30; i++) world.Step(1 / 30f);
            }
            return tooltips.GetCurrentTooltip()!.GetInChildren<TextLabel>()[0].Text;
        }
    }

    /// <summary>
    /// A width below the least is raised, -5 to 270, while one that is far too large, a text
    /// without two numbers, or none at all gives no size, so the caller has to choose one.
    /// </summary>
    [Theory, InlineData("1600x900", 1600), InlineData("-5x900", 270), InlineData("99999x900", null), InlineData("900", null), InlineData(null, null)]
    public void ADamagedSizeKeepsNoWindowFromOpening(string? kept, int? width) => Assert.Equal(width, (int?)LastWindow.Read(kept)?.X);

    /// <summary>A mouse that rests on an enemy reads what a tap would tell, and what was chosen comes back.</summary>
    [Fact]
    public void AMouseThatRestsReadsAboutWhoeverIsThere()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var battle = new ContentBattleSource(1).Create(3, ["sarmaAlmoric"], ["skorrNpc1TutWarrior"], PlayerType.Human);
        var view = BattleScene.Open(battle, 5, 3, autoPlay: false);
        // The battle has to have begun before the bar can be asked about anybody.
        Step(BattleTouchTests.Start);
        var units = view.GameViews.GetAllUnitViews().ToList();
        var bar = SceneObject.FindAll<KalnInfoBarHud>().First().UnitInfoBar;
        Rest(units.Find(it => !it.IsFriend)!.Tiles[0].Position);
        Assert.Same(units.Find(it => !it.IsFriend), bar.Unit);
        // A place far off the board. Rest keeps the pointer within the window, so it ends at an
        // edge, where nobody stands.
        Rest(new(0, 0, -40));
        Assert.Null(bar.Unit);

        // Open ground tells nothing, unless it counts for points.
        var state = view.Runner.Match.GetState();
        // Flat, empty ground, so that neither a unit nor a height can be what the text is about.
        var open = view.GameViews.GetAllTiles().First(it => it is { TypeId: "Grass", Elevation: 0, LogicalPosition.Row: 4 } && !it.HasUnitId());
        // Set in the state of the running match, from which the text has to come; the view of the
        // tile was made before that.
        state.Get(open.Id)!.GetComponent<TileComponent>().IsTerritoryTile = true;
        Rest(open.Position);
        Assert.Contains(SceneObject.FindAll<TextLabel>(), it => it.ActiveAndEnabled && it.Text.StartsWith($"{KalnLocalization.Translate("UI/BattleHUD_Territory_Description")} ", StringComparison.Ordinal));

        void Rest(Vector3 place)
        {
            var at = SceneObject.FindAll<Engine.Camera>().First(it => it.SceneObject.Tag == "MainCamera").WorldToScreen(place);
            // Places off the board may lie outside the window, so the point is kept at least one
            // pixel inside it.
            Devices.MovePointer(Vector2.Clamp(new(at.X, at.Y), Vector2.One, Display.Size - Vector2.One));
            Step(20);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }
    }
}

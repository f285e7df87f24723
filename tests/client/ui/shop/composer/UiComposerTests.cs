/*
 * Runs composer commands on small trees built by hand, and checks the parsing and layout helpers
 * that go with them. Place builds a marked part below _root, Command parses one word with its
 * parameter, and Compose registers the handlers, collects the locators below _root and applies the
 * commands at once. Targets therefore have to stand in the tree before Compose is called; a part
 * added later needs AddLocators and ApplyCommands. The remaining tests call the colour parser, the
 * comparison of numbers, the grid and the row layout directly.
 */
using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient.Tests;

public sealed class UiComposerTests : IDisposable
{
    /// <summary>
    /// Field initializers run from top to bottom, so the world exists before the root and its
    /// canvas are created.
    /// </summary>
    private readonly World _world = new(new(540, 960));
    private readonly RectTransform _root = Shape.New<RectTransform>("Root", "", new SceneObject("Canvas", typeof(Canvas)));
    /// <summary>
    /// What the placeholders in the commands resolve to: "no" is a text that switches off, and
    /// "second" is an index that picks child 1. "nobody" is left out on purpose, to stand for an
    /// unknown name.
    /// </summary>
    private readonly StringReplaceParameters _parameters = new() { stringParameters = { ["name"] = "Marrec", ["no"] = "false", ["second"] = "1" } };

    public void Dispose() => _world.Dispose();

    /// <summary>A place named after its mark, with four children.</summary>
    private RectTransform Place(string id = "place")
    {
        // Name and mark are the same here, so a command can reach the part by either.
        var place = Shape.New<RectTransform>(id, "", _root).Mark(id);
        for (var i = 0; i < 4; i++) Shape.New<RectTransform>($"{i}", "", place);
        return place;
    }

    /// <summary>
    /// Handlers are chosen by command type, so each type used in these tests has to be registered
    /// before the commands are applied.
    /// </summary>
    private UiComposer Compose(params IEnumerable<UiComposerTargetCommand> commands)
    {
        UiComposerCommandHandlerCollection handlers = new();
        handlers.AddCommandHandler<UiComposerToggleCommand>(new UiComposerToggleCommandHandler(KalnLocalization.GetCompositeText));
        handlers.AddCommandHandler<UiComposerTextCommand>(new UiComposerTextCommandHandler(KalnLocalization.GetCompositeText));
        handlers.AddCommandHandler<UiComposerSizeCommand>(new UiComposerSizeCommandHandler(KalnLocalization.GetCompositeText));
        handlers.AddCommandHandler<UiComposerModifierCommand>(new UiComposerModifierCommandHandler(new KalnSceneObjectModifierParser()));
        UiComposer composer = new(handlers);
        // Collects the locators as the tree stands now, and applies the commands in the same call.
        composer.InitAndApplyCommands(commands, _parameters, UiComposerLocatorsCollector.Collect(_root));
        return composer;
    }

    /// <summary>
    /// A locator looks for a mark, names look for object names. The tests write "Toggle", "TEXT"
    /// and "size", so the case of the word does not matter.
    /// </summary>
    private static UiComposerTargetCommand Command(string word, string parameter, string locator = "place", string names = "") => new(locator, names, UiComposerCommandParser.ParseCommand(word, parameter)!);

    /// <summary>
    /// A text such as "TRUE" or "Marrec" shows the part with all its children; "false", an empty
    /// value or an unknown name hides it. A number shows the part but only the child with that
    /// index: "1" leaves child 1, and "7" none of the four.
    /// </summary>
    [Theory]
    [InlineData("TRUE", true, "0123")]
    [InlineData("{no}", false, "0123")]
    [InlineData("", false, "0123")]
    [InlineData("{nobody}", false, "0123")]
    [InlineData("{name}", true, "0123")]
    [InlineData("{second}", true, "1")]
    [InlineData("7", true, "")]
    public void ASwitchShowsAPartOrOneOfItsChildren(string value, bool isShown, string children)
    {
        var place = Place();
        Compose(Command("Toggle", value));
        // ActiveSelf is each object's own switch, so the children of a hidden part still count as
        // on, hence "0123" in the hidden cases.
        Assert.Equal((isShown, children), (place.SceneObject.ActiveSelf, string.Concat(place.Where(it => it.SceneObject.ActiveSelf).Select(it => it.SceneObject.Name))));
    }

    /// <summary>
    /// An unknown placeholder becomes nothing, so "For {nobody}{name}" still reads "For Marrec". If
    /// no text remains, or no command addresses the label at all, the label is hidden.
    /// </summary>
    [Theory]
    [InlineData("For {name}", "For Marrec")]
    [InlineData("For {nobody}{name}", "For Marrec")]
    [InlineData("{nobody}", null)]
    [InlineData(null, null)]
    public void ALabelIsSeenAsLongAsItHasAText(string? text, string? shown)
    {
        var label = Shape.New<TextLabel>("Label", "body", _root).Mark("label");
        // Makes sure that the template's own text does not keep a label visible for which no
        // command came.
        label.Text = "of the template";
        Compose(text == null ? [] : [Command("TEXT", text, "label")]);
        Assert.Equal(shown, label.SceneObject.ActiveSelf ? label.Text : null);
    }

    /// <summary>
    /// A single number changes the width only, and a part that is no number leaves its axis as it
    /// was: "a,2" gives 1 and 2. In the last case the move with four numbers and the unknown
    /// entries change nothing, yet the scale after them still applies.
    /// </summary>
    [Theory]
    [InlineData("scale=2", 2, 1, 0, 0)]
    [InlineData("scale=a,2", 1, 2, 0, 0)]
    [InlineData("scale=2,2; move=10,-4", 2, 2, 10, -4)]
    [InlineData("move=1,2,3,4;scale =3;nothing;a=b=c;unknown=1;scale=3,1", 3, 1, 0, 0)]
    public void ModifiersChangeWhatTheTemplateHasSet(string modifiers, float width, float height, float x, float y)
    {
        var place = Place();
        Compose(Command("modifier", modifiers));
        Assert.Equal((width, height, x, y), (place.LocalScale.X, place.LocalScale.Y, place.AnchoredPosition.X, place.AnchoredPosition.Y));
    }

    /// <summary>
    /// Eight digits carry alpha last: 80 is 128 of 255, about 0.5. Three digits are the short form,
    /// and names work too. Text that cannot be read, or is empty, gives the fallback, here white.
    /// </summary>
    [Theory]
    [InlineData("#FF000080", 1, 0, 0, 0.5f)]
    [InlineData("#0f0", 0, 1, 0, 1)]
    [InlineData("#12", 1, 1, 1, 1)]
    [InlineData("", 1, 1, 1, 1)]
    [InlineData("blue", 0, 0, 1, 1)]
    public void ColoursAreReadInAllTheirForms(string text, float red, float green, float blue, float alpha)
    {
        var color = ParseColorUtil.ParseRgb(text, "", Color.White);
        Assert.Equal([red, green, blue, alpha], ((float[])[color.R, color.G, color.B, color.A]).Select(part => MathF.Round(part, 1)));
    }

    /// <summary>By mark, by name, as the whole template, and in a part that another command has brought.</summary>
    [Fact]
    public void CommandsFindTheirParts()
    {
        var (first, second) = (Place(), Place("other"));
        // The second part now answers to the same mark as the first, so one command has to reach
        // both.
        second.Mark("place");
        // "W=99" has no effect, as the width stays 30. "~ther" finds "other" by a piece of its
        // name, "1" finds the child of that name in both parts, and "." is the root itself.
        var composer = Compose(Command("size", "w= 30"), Command("size", "W=99"), Command("size", "h=20", "", "~ther;1"), Command("modifier", "scale=2", "."));
        Assert.Equal((30, 30, 20, 2), (first.SizeDelta.X, second.SizeDelta.X, second.SizeDelta.Y, _root.LocalScale.X));
        Assert.All(_root.GetInChildren<RectTransform>().Where(it => it.SceneObject.Name == "1"), it => Assert.Equal(20, it.SizeDelta.Y));

        // Created after Compose, so the composer does not know its mark until the locators are
        // added below.
        var late = Shape.New<RectTransform>("Late", "", second).Mark("late");
        composer.AddLocators(UiComposerLocatorsCollector.Collect(late));
        composer.ApplyCommands([Command("size", "w=7", "late")], _parameters, isReapplied: false);
        Assert.Equal(7, late.SizeDelta.X);
    }

    [Theory]
    [InlineData("<=", 3, 3, true)]
    [InlineData("==", 3, 4, false)]
    [InlineData("!=", 3, 4, true)]
    [InlineData(">", 4, 3, true)]
    [InlineData(">=", 2, 3, false)]
    public void TextsCompareNumbers(string sign, int left, int right, bool holds)
    {
        Assert.Equal(holds, ProductViewsManager.IfFunction($" {left} {sign} {right}"));
        // If one side is no number, the answer is false for every sign, even for "!=".
        Assert.False(ProductViewsManager.IfFunction($"a{sign}{right}"));
        Assert.True(ProductViewsManager.IfFunction("True"));
    }

    /// <summary>So many columns or rows in an area of 300 x 200.</summary>
    [Theory]
    [InlineData(2, 0, 4, 1, false, 67, 95, 0)]
    [InlineData(1, 0, 5, 1, false, 52, 200, 0)]
    [InlineData(1, 0, 5, 1, true, 200, 200, 0)]
    [InlineData(1, 0, 2, 2, false, 100, 200, 45)]
    [InlineData(0, 3, 3, 0, false, 93, 200, 0)]
    [InlineData(0, 0, 3, 1, false, 0, 0, 0)]
    public void AGridFitsItsArea(int rows, int columns, int count, float aspect, bool isScrolled, float width, float height, float left)
    {
        var area = Pieces.At(Shape.New<RectTransform>("Grid", "", _root), Align.UpperLeft, 0, 0, 300, 200);
        for (var i = 0; i < count; i++) Shape.New<RectTransform>($"{i}", "", area);
        var grid = area.SceneObject.Add<GridLayout>();
        area.SceneObject.Add<DataDrivenGridLayoutGroup>().Setup(new(rows, columns, scaleToFit: false, spacingX: 10, spacingY: 10, cellAspect: aspect, inScrollableContext: isScrolled));
        // The width is the area's share per child, (300 - 4 * 10) / 5 = 52, but at most height /
        // aspect. With aspect 2 that is 200 / 2 = 100 instead of 145, and the 90 left over are
        // halved into a padding of 45. In a scrolled area the share does not count, so the width
        // is 200. Aspect 0 sets no limit: (300 - 2 * 10) / 3 = 93.
        Assert.Equal((width, height, left), ((int)grid.CellSize.X, (int)grid.CellSize.Y, (int)grid.Padding.Left));
    }

    /// <summary>They kept the width of a wider window, and the last ones could not be reached.</summary>
    [Fact]
    public void GoodsFollowAWindowThatBecomesNarrower()
    {
        var list = Pieces.At(Shape.New<RectTransform>("List", "", _root), Align.UpperLeft, 0, 0, 900, 400);
        list.SceneObject.Add<VerticalLayout>().ExpandWidth = true;
        // All three share the row layout "a" with room for three, so they end up in one row and
        // each takes a third of its width.
        var placed = Enumerable.Range(0, 3).Select(i => new UiLayoutComposerPlacedObject(
            i, $"{i}", "", null, (_, parent, _) => Shape.New<RectTransform>("Goods", "", parent).SceneObject, new(i, "", "a", new(3, 100, 0))));
        UiLayoutComposer.InstantiatePlacedObjects(placed, list, ignoreLayoutConfig: false, new KalnPlacedObjectInstantiatorContext(null!, []));
        foreach (var width in (float[])[900, 600])
        {
            list.SizeDelta = new(width, 400);
            // Gives the nested layouts of list and row a few updates before they are measured.
            for (var i = 0; i < 3; i++) _world.Step(0.1f);
            // Row and cell must both follow: 900 and 300 first, then 600 and 200.
            Assert.Equal((width, width / 3), (((RectTransform)list.Child(0)).Rect.Size.X, ((RectTransform)list.Child(0).Child(0)).Rect.Size.X));
        }
    }

    /// <summary>The first letter is the row layout, the number its priority.</summary>
    [Theory]
    [InlineData("a1 a1 a1 a1 a1", "Row:aaa Row:aa")]
    [InlineData("a1 b1 a1", "Row:a Row:b Row:a")]
    [InlineData("a9 -5 a1", "Row:a - Row:a")]
    [InlineData("", "")]
    public void EqualProductsShareRows(string objects, string expected)
    {
        // "a9" is row layout a with priority 9. A leading minus is no sign of the number but
        // stands for an object without a row layout: "-5" has priority 5.
        var placed = objects.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(it => new UiLayoutComposerPlacedObject(
            it, it, "", null, (of, parent, _) => Shape.New<RectTransform>(of.objectId[..1], "", parent).SceneObject,
            new(int.Parse(it[1..]), "", it[0] == '-' ? null : it[..1], it[0] == '-' ? null : new(3, 100, 0)))).ToList();
        UiLayoutComposer.InstantiatePlacedObjects(placed, _root, ignoreLayoutConfig: false, new KalnPlacedObjectInstantiatorContext(null!, []));
        // Writes rows as name and cells, and an object without children by its name alone. Five
        // equal products give rows of three and two; a different or loose object in between starts
        // a new row.
        Assert.Equal(expected, string.Join(' ', _root.Select(it => it.ChildCount == 0 ? it.SceneObject.Name : $"{it.SceneObject.Name}:{string.Concat(it.Select(cell => cell.SceneObject.Name))}")));
    }
}

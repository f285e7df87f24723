/*
 * Lays out samples of the theme's styles in one centred column, on two sheets: index 0 shows
 * controls that can be used, any other index shows type and surfaces. Both sheets are built from
 * the same small helpers, which make a heading, a button, a sign, a row or a bar. Controls are
 * first made under some parent that is at hand and then passed to Row, which gathers them side by
 * side, so a control that is never passed on stays where it was made.
 */
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Shows buttons, fields and panels in all their states.</summary>
internal sealed class ControlPage : GalleryPage
{
    public override string Name => "controls";
    public override int Order => 50;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        sheet.Count = 2;
        // Equal margins leave a column 1032 wide: a sheet of 1920 gives (1920 - 1032) / 2 = 444 on
        // either side.
        var column = Shape.New<VerticalLayout>("Column", "", sheet.Body).Stretch((sheet.Size.X - 1032) / 2, 0, (sheet.Size.X - 1032) / 2);
        (column.Spacing, column.ExpandWidth, column.ChildAlignment) = (20, true, Align.UpperCenter);
        if (sheet.Index == 0) Controls(column);
        else Surfaces(column);
    }

    private static void Controls(Component column)
    {
        Heading(column, "Buttons");
        foreach (var row in new[] { new[] { "primary", "green", "info" }, ["danger", "turquoise", "plain"] })
            Row(column, [.. row.Select(style => Button(style, $"button.{style}"))]);
        Heading(column, "States");
        var (off, held) = (Button("Disabled", "button.primary"), Button("Pressed", "button.primary"));
        off.Interactable = false;
        Row(column, Button("Usual", "button.primary"), held, off);
        // Hold sends a pointer down when it starts and nothing sends the release, so this button
        // keeps its pressed look beside the usual and the disabled one.
        held.SceneObject.Add<Hold>();
        Heading(column, "Choices");
        var (on, empty) = (Shape.New<Toggle>("On", "toggle", column), Shape.New<Toggle>("Off", "toggle", column));
        on.SetSilently(true);
        var (icon, close) = (Shape.New<Button>("Icon", "button.icon", column), Shape.New<Button>("Close", "button.close", column));
        foreach (var (button, sign) in new[] { (icon, "settings"), (close, "close") }) Sign(button, sign);
        Row(column, on, empty, icon, close, Tab("Power", true), Tab("Faction", false));
        var slider = Shape.New<Slider>("Volume", "slider", column);
        slider.SetSilently(0.6f);
        var choice = Shape.New<Dropdown>("Language", "input", column);
        choice.Options.AddRange(["English", "Deutsch", "Français"]);
        // Index 1 is Deutsch, so the options have to be filled in before the choice is made.
        choice.SetSilently(1);
        Row(column, slider, choice);
        var (name, written) = (Shape.New<InputField>("Your name", "input", column).Hint("Your name"), Shape.New<InputField>("Guild", "input", column));
        written.SetSilently("Iron Lanterns");
        Row(column, name, written);
        Heading(column, "Bars");
        foreach (var (share, style) in new[] { (0.25f, "bar.fill.enemy"), (0.6f, "bar.fill"), (1f, "bar.fill.green") }) Bar(column, share, style);

        // A chosen tab differs from the others only by its style; no state is kept, and tapping
        // one does not change its neighbour.
        static Button Tab(string text, bool chosen)
        {
            // The last root of the scene is only a first parent, until Row takes the tab over.
            // There has to be at least one root, which holds here because the column already
            // exists.
            var tab = Shape.New<Button>(text, chosen ? "button.info" : "button.tab", Scenes.Active.Roots[^1]);
            return tab.Text(text.ToUpperInvariant());
        }
    }

    private static void Surfaces(Component column)
    {
        Heading(column, "Type");
        foreach (var style in (string[])["display", "title", "heading", "number", "body", "caption"])
        {
            // The style's name serves as object name, style and sample text, so "display" reads
            // "Display 1 234" and shows letters and digits together.
            var label = Shape.New<TextLabel>(style, style, column);
            (label.Text, label.Alignment) = ($"{char.ToUpperInvariant(style[0])}{style[1..]} 1 234", Align.MiddleLeft);
        }
        var rich = Shape.New<TextLabel>("Rich", "body", column);
        rich.Text = "Deals <style=KEY>66</style> damage, ignores <style=Trait>Armour</style>. <style=Rarity_Legendary>Legendary</style> units strike <b>twice</b>.";
        // Nine scripts in one label, with Arabic and Hebrew running from right to left, show
        // whether the body style finds glyphs for each of them and orders them properly.
        Shape.New<TextLabel>("Names", "body", column).Text = "Names from everywhere: Łucja, Иван, 小满, 하늘별, دنيا سلام, נועה, ณัฐพล, ზურა, Արամ";
        Heading(column, "Surfaces");
        foreach (var row in new[] { new[] { "panel", "card", "row" }, ["tile", "well", "frame.highlight"] })
            Row(column, [.. row.Select(style =>
            {
                var surface = Shape.New<Image>(style, style, column);
                // A plain surface has no content to give it a size, so the layout element asks for
                // a height of 190, and equal flexible widths share out the row. The element is
                // looked up first, as the style may have brought one.
                var wish = surface.GetOrAddComponent<LayoutElement>();
                (wish.PreferredHeight, wish.MinHeight, wish.FlexibleWidth, wish.PreferredWidth) = (190, 190, 1, 200);
                var label = Shape.New<TextLabel>("Label", "caption.center", surface).Stretch();
                label.Text = style;
                return surface;
            })]);
        Heading(column, "Badges and rarities");
        // The name of a rarity also picks the frame's style and the icon, so each has to exist as
        // "tile." and the name. The badges count from 1 for common to 5 for legendary.
        Row(column, [.. ((string[])["common", "uncommon", "rare", "epic", "legendary"]).Select((rarity, i) =>
        {
            var frame = Shape.New<Image>(rarity, $"tile.{rarity}", column).Size(150, 150);
            var icon = Shape.New<Image>("Icon", "icon", frame).Stretch(26, 26, 26, 26);
            icon.Sprite = Art.IconArt.Get("item", $"{rarity} Shield");
            var badge = Shape.New<Image>("Badge", "badge", frame).Place(Align.UpperRight, 12, 12);
            badge.RectTransform.SizeDelta = new(52);
            var count = Shape.New<TextLabel>("Count", "caption.center", badge).Stretch();
            (count.Text, count.Color) = ($"{i + 1}", Theme.Color("white"));
            return frame;
        })]);
    }

    private static void Heading(Component column, string text) => Shape.New<TextLabel>(text, "heading", column).Text = text;

    private static Button Button(string text, string style)
    {
        return Shape.New<Button>(text, style, Scenes.Active.Roots[^1]).Text(text.ToUpperInvariant());
    }

    private static void Sign(Button button, string sign)
    {
        var image = Shape.New<Image>("Icon", "icon", button);
        image.Sprite = Theme.Icon(sign);
    }

    private static void Row(Component column, params Component[] children)
    {
        var row = Shape.New<HorizontalLayout>("Row", "", column);
        // Passes the finished controls to the layout with 16 between them; they may come from the
        // column itself or from the scene's root.
        row.Row(16, children);
        (row.ExpandWidth, row.ChildAlignment) = (true, Align.MiddleCenter);
    }

    private static void Bar(Component column, float share, string style)
    {
        var bar = Shape.New<Image>("Bar", "bar", column);
        var fill = Shape.New<Image>("Fill", style, bar).Stretch(3, 3, 3, 3);
        // Follows Stretch, which would otherwise set the anchors back to the full width. The right
        // edge is tied to a share of the bar, so 0.25 of a bar 400 wide ends at 100, less the
        // inset of 3.
        fill.RectTransform.AnchorMax = new(share, 1);
    }

    /// <summary>Shows a control as if a finger were on it.</summary>
    private sealed class Hold : Behaviour
    {
        protected override void OnStarted() => EventRouter.Send<IPointerDown>(SceneObject, h => h.OnPointerDown(new PointerEvent()));
    }
}

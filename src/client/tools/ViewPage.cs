using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Shows the view of one component class, with its faults. A screen gets a page of its own by one line: <c>sealed class ShopPage : ViewPage&lt;ShopMenu&gt;;</c></summary>
public abstract class ViewPage<T> : GalleryPage where T : Component
{
    public override string Name => typeof(T).Name;
    protected virtual string Variant => "";

    /// <summary>Fills the view with content as in the game.</summary>
    protected virtual void Fill(T view) { }

    public override void Open(GallerySheet sheet) => Fill((T)ViewSheet.Show(sheet, typeof(T), Variant));
}

/// <summary>Shows all views that are built from a component's fields, one on each sheet.</summary>
internal sealed class ViewsPage : GalleryPage
{
    public override string Name => "views";
    public override int Order => 70;

    public override void Open(GallerySheet sheet)
    {
        // Views without graphics of their own only hold objects of the game, so they are left out.
        var classes = Templates.Classes.Where(type => Templates.Get(type).GetInChildren<Graphic>().Any(part => part is not Image { Sprite: null })).ToList();
        if (classes.Count == 0) { sheet.Ground(); sheet.Caption = "There are no views yet"; return; }
        sheet.Count = classes.Count;
        ViewSheet.Show(sheet, classes[Math.Clamp(sheet.Index, 0, classes.Count - 1)], "");
    }
}

internal static class ViewSheet
{
    public static Component Show(GallerySheet sheet, Type type, string variant)
    {
        sheet.Ground();
        var template = Templates.Get(type, variant);
        var faults = ViewFaults.Of(template);
        sheet.Caption = faults.Count == 0 ? type.Name : $"{type.Name}: {faults.Count} faults";
        var view = EngineObject.Clone(template, sheet.Body);
        var rect = view.RectTransform;
        // A view that fills the screen keeps its place, all others are centred.
        if (rect.AnchorMin == rect.AnchorMax)
        {
            view.Place(Align.MiddleCenter, 0, 0);
            // Small views are enlarged, so that they can be judged.
            rect.LocalScale = new(Math.Clamp(MathF.Min(800 / MathF.Max(rect.Rect.Size.X, 1), 1000 / MathF.Max(rect.Rect.Size.Y, 1)), 1, 5));
        }
        if (faults.Count == 0) return view;
        var list = Shape.New<TextLabel>("Faults", "caption", sheet.Body).Place(Align.LowerLeft, 0, 0);
        (list.Text, list.Color, list.RectTransform.SizeDelta, list.Alignment) = (string.Join("\n", faults.Take(12)), Theme.Color("enemy"), new(1032, 440), Align.LowerLeft);
        return view;
    }
}

/*
 * Lays out a view once, then gathers complaints in one list: first marked fields without a value,
 * then sizes, touch areas, buttons that take no hits and text larger than its room. Of runs the
 * checks and passes the list to Unset, which reads the fields by reflection and calls itself for
 * nested parts. An empty list means that no check complained.
 */
using System.Reflection;

namespace Engine.Views;

/// <summary>Finds faults in views that were built by themselves, so that nobody has to open every screen.</summary>
public static class ViewFaults
{
    private const float LeastTouch = 88, Tolerance = 0.5f;

    /// <summary>The faults of a view, one line each.</summary>
    public static List<string> Of(Component view)
    {
        var faults = new List<string>();
        // The checks below read rectangles, so the layout has to be up to date first.
        Layout.RebuildNow(view.RectTransform);
        Unset(view, view.GetType().Name, faults, 0);
        var size = view.RectTransform.Rect.Size;
        // Differing anchors tie the size to the parent, so a view built by itself has no size
        // worth judging. Fields and button hits are checked all the same.
        bool fills = view.RectTransform.AnchorMin != view.RectTransform.AnchorMax;
        if (!fills && (size.X < 1 || size.Y < 1))
            faults.Add($"its size is {size.X} x {size.Y}");
        foreach (var control in view.GetInChildren<Selectable>())
        {
            var rect = control.RectTransform.Rect;
            // The tolerance puts the limit at 87.5: a side of 87.6 passes, one of 87.4 is
            // reported.
            if (!fills && (rect.Width < LeastTouch - Tolerance || rect.Height < LeastTouch - Tolerance))
                faults.Add($"{control.SceneObject.Name} is only {rect.Width:0} x {rect.Height:0} large, too small for a finger");
            if (control is Button && control.SceneObject.OwnGraphic is not { RaycastTarget: true })
                faults.Add($"{control.SceneObject.Name} cannot be hit");
        }
        if (!fills)
            foreach (var label in view.GetInChildren<TextLabel>())
                if (label.DrawnSize is var drawn && label.RectTransform.Rect.Size is var room && (drawn.X > room.X + 1 || drawn.Y > room.Y + 1))
                    faults.Add($"the text of {label.SceneObject.Name}, {drawn.X:0} x {drawn.Y:0}, does not fit into {room.X:0} x {room.Y:0}");
        return faults;
    }

    /// <summary>
    /// The depth also ends cycles: objects at depths 0 to 4 have their fields checked, but those at
    /// 4 lead no further.
    /// </summary>
    private static void Unset(object owner, string path, List<string> faults, int depth)
    {
        foreach (var field in ViewBuilder.MarkedFields(owner.GetType()))
        {
            if (field.GetCustomAttribute<FromViewAttribute>()!.Optional)
                continue;
            object? value = field.GetValue(owner);
            string name = $"{path}.{field.Name}";
            // A destroyed object is still a reference other than null, so it needs its own test.
            if (value is null or EngineObject { Destroyed: true })
                faults.Add($"{name} is not set");
            else if (value is System.Collections.IList list)
            {
                if (list.Count == 0)
                    faults.Add($"{name} is empty");
                // Entries are searched under the path of the list, without an index.
                foreach (object? entry in list)
                    if (entry is not null and not EngineObject && depth < 4)
                        Unset(entry, name, faults, depth + 1);
            }
            else if (value is Component part && depth < 4 && !Names.IsTemplate(field.Name))
                Unset(part, name, faults, depth + 1);
        }
    }
}

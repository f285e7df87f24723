/*
 * Carries one pointer's state to the handler interfaces below, in a single object that
 * PointerState changes in place from press to release, so a handler must copy what it needs later.
 */
namespace Engine;

public sealed class PointerEvent
{
    public int Id { get; set; }
    public Vector2 Position { get; set; }
    public Vector2 PressPosition { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 Scroll { get; set; }
    public Camera? Camera { get; set; }
    /// <summary>
    /// Falls back to the click target when nothing handles the press; null once a different object
    /// takes the drag.
    /// </summary>
    public SceneObject? Pressed { get; set; }
    public SceneObject? Hit { get; set; }
    public bool Dragging { get; set; }
    public bool Used { get; set; }
}

public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerClick { void OnPointerClick(PointerEvent e); }
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
/// <summary>
/// Sent on press to the object found through IDrag, or else IBeginDrag; an object with this alone
/// gets no call.
/// </summary>
public interface IPotentialDrag { void OnPotentialDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }
public interface IDrag { void OnDrag(PointerEvent e); }
public interface IEndDrag { void OnEndDrag(PointerEvent e); }
public interface IScroll { void OnScroll(PointerEvent e); }
public interface ISelect { void OnSelect(PointerEvent e); }
public interface IDeselect { void OnDeselect(PointerEvent e); }
public interface ISubmit { void OnSubmit(PointerEvent e); }

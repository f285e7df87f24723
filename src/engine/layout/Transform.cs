/*
 * Keeps the tree of objects and turns each one's local place, rotation and scale into world
 * values. Setters change only local values and call Moved, which flags the object and its
 * descendants; reading Rotation or LocalToWorld runs Update, which recomputes flagged values from
 * the parent downwards. SetParent, Settle and Replace change the tree: they link the parent and
 * its child list first, then have rectangles recomputed through ParentRectChanged. SetParent and
 * Settle go on to refresh the active state and tell the layout.
 */
using System.Collections;

namespace Engine;

/// <summary>The place of an object in the tree and in space. Going through it gives the children as they were at the start.</summary>
public class Transform : Component, IEnumerable<Transform>
{
    /// <summary>
    /// The order here is the sibling order. Whoever adds or removes an entry must set the child's
    /// Parent to match, and call Moved on a child that gets a new parent.
    /// </summary>
    internal readonly List<Transform> Children = [];
    private protected Vector3 place;
    private Quaternion _rotation = Quaternion.Identity;
    private Vector3 _scale = Vector3.One;
    private Matrix4x4 _toWorld = Matrix4x4.Identity;
    private Quaternion _worldRotation = Quaternion.Identity;
    private bool _moved = true;   // where it is set, it is set in all descendants

    internal Transform() { }

    public Transform? Parent { get; private set; }
    internal Transform Root
    {
        get
        {
            var t = this;
            while (t.Parent is not null)
                t = t.Parent;
            return t;
        }
    }

    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        // Makes anything that compares equal to null a true null reference, because the tests
        // below use ReferenceEquals, ?. and "is null", which bypass an overloaded ==.
        if (parent == null)
            parent = null;
        if (Destroyed || ReferenceEquals(parent, Parent))
            return;
        // IsIn also holds for the object itself. A loop in the tree would keep Root and WorldScale
        // walking upwards for ever.
        if (parent?.IsIn(this) == true)
        {
            Log.Write(LogKind.Error, $"{SceneObject.Name} cannot hang on {parent.SceneObject.Name}, which hangs on it.");
            return;
        }
        // World values and the home depend on the old ancestors, so they are read before Leave
        // cuts the link.
        var (worldPosition, worldRotation, worldScale) = (Position, Rotation, WorldScale);
        var home = Root.SceneObject.Home;
        Leave();
        Parent = parent;
        if (parent is null)
        {
            SceneObject.Home = home;
            home.Objects.Add(SceneObject);
        }
        else
            parent.Children.Add(this);
        Moved();
        // A RectTransform computes its place from the new parent here. This must precede setting
        // Position, which then corrects the anchored position by the remaining difference.
        ParentRectChanged();
        if (keepWorld)
        {
            Rotation = worldRotation;
            // A world scale of 6 under a parent of 2 becomes a local 3; under a parent of 0 it
            // becomes 0.
            var above = parent?.WorldScale ?? Vector3.One;
            LocalScale = new Vector3(Over(worldScale.X, above.X), Over(worldScale.Y, above.Y), Over(worldScale.Z, above.Z));
            Position = worldPosition;
        }
        SceneObject.RefreshActive();
        // Leave has told the former parent already, so only the new one is left; null is ignored.
        Layout.ChildrenChanged(parent);
        TellParentChanged();
    }

    public int ChildCount => Children.Count;

    public int SiblingIndex
    {
        get => Parent is null ? SceneObject.Home?.Objects.IndexOf(SceneObject) ?? 0 : Parent.Children.IndexOf(this);
        set
        {
            if (Destroyed)
                return;
            if (Parent is null)
            {
                var roots = SceneObject.Home.Objects;
                roots.Remove(SceneObject);
                roots.Insert(Math.Clamp(value, 0, roots.Count), SceneObject);
                return;
            }
            Parent.Children.Remove(this);
            // The list is one shorter after the removal, so among four siblings an index of 9 is
            // clamped to 3, the last place.
            Parent.Children.Insert(Math.Clamp(value, 0, Parent.Children.Count), this);
            Layout.ChildrenChanged(Parent);
        }
    }

    public Transform Child(int i) => Children[i];

    /// <summary>Finds a child by name, or a descendant by the names on the way to it, separated by slashes. Inactive ones are found too.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var name in path.AsSpan().Trim('/').Split('/'))
        {
            Transform? next = null;
            // The first child with the name is taken and there is no going back: if the rest of
            // the path is missing below it, a namesake further on is not tried. The ranges refer
            // to the trimmed path, hence the same Trim again.
            foreach (var child in at.Children)
                if (path.AsSpan().Trim('/')[name].SequenceEqual(child.SceneObject.Name))
                {
                    next = child;
                    break;
                }
            if (next is null)
                return null;
            at = next;
        }
        return at;
    }

    public Vector3 LocalPosition { get => place; set => SetPlace(value); }

    /// <summary>Rotation about the three axes, in degrees from 0 to below 360.</summary>
    public Vector3 LocalAngles { get => Turn.Angles(_rotation); set => LocalRotation = Turn.By(value); }

    public Quaternion LocalRotation
    {
        get => _rotation;
        set
        {
            if (_rotation == value)
                return;
            _rotation = value;
            Moved();
        }
    }

    public Vector3 LocalScale
    {
        get => _scale;
        set
        {
            if (_scale == value)
                return;
            _scale = value;
            Moved();
        }
    }

    public Vector3 Position { get => LocalToWorld.Translation; set => LocalPosition = Parent?.ToLocal(value) ?? value; }
    public Vector3 Angles { get => Turn.Angles(Rotation); set => Rotation = Turn.By(value); }

    public Quaternion Rotation
    {
        get
        {
            Update();
            return _worldRotation;
        }
        // Taking the parent's rotation off on the left undoes the product that Update forms.
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(Parent.Rotation) * value);
    }

    public Vector3 Forward { get => Vector3.Transform(Vector3.UnitZ, Rotation); set => Rotation = Turn.Towards(value); }
    public Vector3 Up { get => Vector3.Transform(Vector3.UnitY, Rotation); set => Rotation = Turn.Between(Vector3.UnitY, value); }
    public Vector3 Right { get => Vector3.Transform(Vector3.UnitX, Rotation); set => Rotation = Turn.Between(Vector3.UnitX, value); }

    /// <summary>The scale in the world; exact unless a parent is both turned and stretched.</summary>
    public Vector3 WorldScale
    {
        get
        {
            var s = _scale;
            for (var t = Parent; t is not null; t = t.Parent)
                s *= t._scale;
            return s;
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            Update();
            return _toWorld;
        }
    }

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 ToLocal(Vector3 world)
    {
        // Inversion fails when a scale on the way up is 0; then position, rotation and scale are
        // undone one by one.
        if (Matrix4x4.Invert(LocalToWorld, out var inverse))
            return Vector3.Transform(world, inverse);
        // On an axis that is scaled to 0 every point becomes 0.
        var v = Vector3.Transform(world - Position, Quaternion.Inverse(Rotation));
        var s = WorldScale;
        return new Vector3(Over(v.X, s.X), Over(v.Y, s.Y), Over(v.Z, s.Z));
    }

    public void LookAt(Vector3 point, Vector3? up = null) => Rotation = Turn.Towards(point - Position, up);

    /// <summary>Turns the object about its own axes, or about those of the world.</summary>
    public void Rotate(Vector3 angles, bool world = false)
    {
        // The right-hand factor of a quaternion product acts first, so a turn about world axes
        // goes on the left and one about own axes on the right. Normalizing keeps rounding errors
        // from piling up.
        if (world)
            Rotation = Quaternion.Normalize(Turn.By(angles) * Rotation);
        else
            LocalRotation = Quaternion.Normalize(_rotation * Turn.By(angles));
    }

    /// <summary>
    /// The copy lets the body of a loop move children elsewhere without breaking the enumeration.
    /// </summary>
    public IEnumerator<Transform> GetEnumerator() => ((IEnumerable<Transform>)Children.ToArray()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// RectTransform overrides this to carry the shift over into its anchored position.
    /// </summary>
    private protected virtual void SetPlace(Vector3 value)
    {
        if (place == value)
            return;
        place = value;
        Moved();
    }

    /// <summary>Called when the object has another parent, or its parent's rectangle has changed.</summary>
    internal virtual void ParentRectChanged() { }

    private protected void Moved()
    {
        // A flagged object has only flagged descendants, so the walk can stop here; repeated
        // changes between two reads cost little.
        if (_moved)
            return;
        _moved = true;
        for (int i = 0; i < Children.Count; i++)
            Children[i].Moved();
    }

    private void Update()
    {
        if (!_moved)
            return;
        _moved = false;
        _toWorld = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation);
        _toWorld.Translation = place;
        _worldRotation = _rotation;
        if (Parent is null)
            return;
        // Reading the parent's matrix also brings its rotation up to date, so the next line may
        // use the field directly. Swapping the two could pick up a stale rotation.
        _toWorld *= Parent.LocalToWorld;
        _worldRotation = Quaternion.Normalize(Parent._worldRotation * _rotation);
    }

    private static float Over(float a, float b) => b == 0 ? 0 : a / b;

    /// <summary>Takes the object out of its parent or scene, and tells only the layout.</summary>
    internal void Leave()
    {
        // Does not flag world values as outdated; SetParent calls Moved once the new link stands.
        if (Parent is { } parent)
        {
            parent.Children.Remove(this);
            Parent = null;
            Layout.ChildrenChanged(parent);
        }
        else
            SceneObject.Home?.Objects.Remove(SceneObject);
    }

    /// <summary>Whether this is the other object or lies below it.</summary>
    internal bool IsIn(Transform other)
    {
        var t = this;
        while (t is not null && !ReferenceEquals(t, other))
            t = t.Parent;
        return t is not null;
    }

    internal void AddTree(List<SceneObject> to)
    {
        to.Add(SceneObject);
        for (int i = 0; i < Children.Count; i++)
            Children[i].AddTree(to);
    }

    private void TellParentChanged()
    {
        // The tree is collected before any component is told, so handlers that move objects do not
        // disturb the walk.
        var all = SceneObject.World.Rent();
        AddTree(all);
        foreach (var o in all)
            for (int i = 0; i < o.Components.Count; i++)
                (o.Components[i] as Behaviour)?.TellParentChanged();
        SceneObject.World.Return(all);
    }

    // Gives a transform the settings of another one; for copies, and for objects whose transform becomes a rectangle.

    internal virtual void TakePlacement(Transform from) => (place, _rotation, _scale) = (from.place, from._rotation, from._scale);

    /// <summary>
    /// Does not take the child out of an earlier parent's list; the caller has to see to that, as
    /// Replace does by clearing the old one.
    /// </summary>
    internal void Adopt(Transform child)
    {
        child.Parent = this;
        Children.Add(child);
        child.Moved();
    }

    /// <summary>Puts a new tree of objects into its place and wakes its components.</summary>
    internal void Settle(Transform? parent)
    {
        if (parent == null)
        {
            SceneObject.Home = SceneObject.World.HomeOfNew;
            SceneObject.Home.Objects.Add(SceneObject);
        }
        else
            parent.Adopt(this);
        // Needs the link made above, since a rectangle is computed from its parent's.
        ParentRectChanged();
        SceneObject.RefreshActive();
        Layout.ChildrenChanged(Parent);
    }

    internal void Replace(Transform old)
    {
        (_rotation, _scale) = (old._rotation, old._scale);
        Parent = old.Parent;
        // Overwriting the entry keeps the sibling index. A root needs no such step, as its home
        // lists the SceneObject and not the transform.
        if (Parent is not null)
            Parent.Children[Parent.Children.IndexOf(old)] = this;
        foreach (var child in old.Children)
            Adopt(child);
        old.Children.Clear();
        old.Parent = null;
        ParentRectChanged();
        // Comes after ParentRectChanged, so that a rectangle placed by its anchors is shifted back
        // to the old place and its anchored position absorbs the difference.
        SetPlace(old.place);
        old.MarkDestroyed();
    }

    private protected override bool MayBeDestroyed()
    {
        Log.Write(LogKind.Error, $"The transform of {SceneObject.Name} cannot be destroyed without its object.");
        return false;
    }
}

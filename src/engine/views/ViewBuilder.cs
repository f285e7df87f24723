/*
 * Turns the marked fields of a component into a tree of scene objects that can be shown, tapped
 * and cloned. Template makes the object among the world's templates and Fill runs one builder on
 * it. FillFields makes an Element for what a field shows, Nest puts elements into others by their
 * names, Card or PlacePage places the rest, and Finish adds labels and sizes. These steps share
 * the list _elements and depend on their order, since later ones look for what earlier ones made.
 * Classes whose fields refer to other components lead back into Fill or Template, and the stack in
 * Open ends that recursion when a class meets itself. Handlers are bound and view classes run on
 * the finished tree, and Settle measures it last.
 */
using System.Reflection;

namespace Engine.Views;

/// <summary>What an element is for, which decides where it goes.</summary>
internal enum Role
{
    Picture,
    Title,
    Text,
    /// <summary>
    /// Sliders, input fields, drop-downs, check boxes with their words, and things with "Bar" in
    /// their name. They share the middle column with texts.
    /// </summary>
    Bar,
    /// <summary>
    /// An empty object that takes in elements whose stems begin with its own, or into which clones
    /// of a template go.
    /// </summary>
    Receiver,
    Button,
    /// <summary>
    /// A small image whose name stands for an icon of the theme. It goes to the right, beside the
    /// buttons, and not to the left as a picture does.
    /// </summary>
    Sign,
    /// <summary>
    /// A scroll view. What belongs inside goes into a content object that SetContent attaches, not
    /// into the scroll view's own object.
    /// </summary>
    Scroll,

    /// <summary>Shown in one state of the view only.</summary>
    State,

    /// <summary>Fills the view behind or in front of all other elements.</summary>
    Layer,

    /// <summary>Stays where it was made.</summary>
    Fixed,
}

/// <summary>
/// What was made for a field, with what the later steps need to place it. Place is the object that
/// gets moved, which need not be the one that the field holds: for a check box it is the row around
/// it.
/// </summary>
internal sealed class Element(string name, RectTransform place, Role role, FromViewAttribute mark)
{
    /// <summary>
    /// Name is compared where a mark names a field (On, In). Stem is compared where a relation is
    /// found by the beginning of names, as in Holder and SetAnchor.
    /// </summary>
    public readonly string Name = name, Stem = Names.Stem(name);
    public readonly RectTransform Place = place;
    public readonly Role Role = role;
    public readonly FromViewAttribute Mark = mark;
    /// <summary>
    /// Nest collects the contents here first and arranges them once the assignment is complete,
    /// because the layout depends on the roles of the whole group.
    /// </summary>
    public readonly List<Element> Inside = [];
    /// <summary>
    /// Set once another element or a list's row has taken this one. Card, PlacePage and FillRecord
    /// arrange those that are still free, so an element that is moved by hand must set it too.
    /// </summary>
    public bool Placed;

    /// <summary>The field for which the element was made, and the object that has the field.</summary>
    public (FieldInfo Field, object Owner)? Source;

    /// <summary>The text that the element shows where it has none of its own.</summary>
    public string Words = Elements.InWords(name);

    /// <summary>Whether other elements can be placed inside.</summary>
    public bool Holds => Role is Role.Receiver or Role.State or Role.Scroll;
}

/// <summary>Builds a working view from the marked fields of a component: one element for each field, named after it and placed by what its name and type say.</summary>
internal sealed class ViewBuilder(Component it, Frame? frame)
{
    /// <summary>
    /// LeastTouch is the least side of views with controls and of empty receivers. RowWidth is the
    /// least width of a wide row, and half of it, 446, separates lists in a column from lists in a
    /// grid. PageWidth limits the width of a view without a frame.
    /// </summary>
    private const float LeastTouch = 88, RowWidth = 892, PageWidth = 1032;

    /// <summary>
    /// Kept in the order of making. MakeList and FillFields rely on it: they remember the count
    /// before a call and take what was added from that index on.
    /// </summary>
    private readonly List<Element> _elements = [];
    /// <summary>
    /// Templates by the name of their field, for which Nest looks for a list. The view is null
    /// where the template is a view that is still being built and has no size yet.
    /// </summary>
    private readonly List<(string Name, Component? View)> _templates = [];
    /// <summary>
    /// Fields that point to the object of another element. They wait here because that element may
    /// come from a later field.
    /// </summary>
    private readonly List<(FieldInfo Field, object Owner)> _anchors = [];
    private readonly Handlers _handlers = new(it);
    private readonly SceneObject _own = it.SceneObject;

    // The views that are being built, because a template may refer to a view of its own class.
    private sealed class Open : List<Component>;

    /// <summary>Builds a view that belongs to no scene.</summary>
    public static Component Template(Type type, string variant)
    {
        var world = World.Current;
        // Remembered because templates nest: MakeTemplate can call this method while an outer
        // template is being built, and the outer one must go on in the place where it began.
        var before = world.BuildInto;
        world.BuildInto = world.Templates;
        try
        {
            var made = Elements.Make(type, type.Name, null);
            // Passing true for alone gives the view a frame or a panel and has it measured. Parts
            // inside a view are filled with false.
            Fill(made, variant, true);
            return made;
        }
        finally
        {
            world.BuildInto = before;
        }
    }

    /// <summary>Builds the view of a component on its object.</summary>
    private static void Fill(Component it, string variant, bool alone)
    {
        // Used as a stack, with the innermost view last. MakeTemplate searches it for a view of
        // the class that it is about to make.
        var open = World.Current.Part<Open>();
        open.Add(it);
        try
        {
            // A frame is asked for only when the view stands alone. A component inside another
            // view is laid out as a card without a panel, even if its class has a frame.
            var frame = alone ? Frames.Of(it.GetType())?.Invoke(it.SceneObject) : null;
            new ViewBuilder(it, frame).Build(variant, alone);
        }
        finally
        {
            // Calls of Fill nest strictly, so the last entry is the one added above. It must go
            // after a failure too, or later templates of this class would get the broken view as
            // their own.
            open.RemoveAt(open.Count - 1);
        }
        // Comes after the build, so that inner components, whose Fill ended during it, are told
        // first. A build that throws is not told.
        Templates.Tell(it);
    }

    private void Build(string variant, bool alone)
    {
        // Fields come before parts, players and missing controls, so that those steps find what
        // the fields have already made and add what is still lacking.
        FillFields(it);
        foreach (var parts in it.GetType().GetCustomAttributes<WithPartsAttribute>(true))
            foreach (var type in parts.Components)
                AddPart(type, "");
        _handlers.MakeMissingPlayers(_own);
        // Controls that handler methods name and that were not found get a plain button. It has an
        // empty mark and no Source, since no field waits for it.
        foreach (string name in _handlers.MissingControls(_own))
            Add(name, Elements.Make(typeof(Button), name, _own.Transform), Role.Button, new FromViewAttribute());
        // The elements must be complete here, including the buttons just added, because an anchor
        // takes the first one with the same stem.
        foreach (var (field, owner) in _anchors)
            SetAnchor(field, owner);
        Nest();
        // Without a frame, Card arranges the free elements at once. With one, PlacePage does that
        // below, after the frame knows its owner.
        var shown = frame ?? Card(alone);
        shown.Owner = it;
        shown.RecordPlaces.AddRange(_recordPlaces);
        if (frame is not null)
            PlacePage(frame);
        // Needs the final tree: it decides by the number of children whether a button lacks a
        // label or a marker is empty.
        Finish();
        _handlers.Bind(_own);
        // The view classes come last and find a view that is complete and bound, so they can
        // change whatever the steps above made. One that throws is logged and the next one still
        // runs.
        foreach (var view in ViewClasses.For(it.GetType(), variant))
        {
            try
            {
                view.Build(it, shown);
            }
            catch (Exception e)
            {
                // Without the improvements that failed the view still works.
                Log.Exception(e);
            }
        }
        if (alone)
            Settle(frame is null);
    }

    /// <summary>Fills the marked fields of a record, with elements inside an object of their own.</summary>
    public void FillRecord(object record, SceneObject place)
    {
        // The fields' elements are made under the component's own object, as for a view, and then
        // moved to the record's object.
        FillFields(record);
        foreach (var e in _elements)
            if (e.Role != Role.Fixed)
                e.Place.SetParent(place.Transform, false);
        foreach (var (field, owner) in _anchors)
            SetAnchor(field, owner);
        Nest();
        // Elements that Nest gave to others are left out here, since they were arranged inside
        // their holders.
        Arrange((RectTransform)place.Transform, [.. _elements.Where(e => !e.Placed)]);
        Finish();
    }

    private readonly List<(Type, SceneObject)> _recordPlaces = [];

    /// <summary>Whether the view is a wide row of a list.</summary>
    private bool _wide;

    // Fields

    private void FillFields(object owner)
    {
        // Fields that share the objects of others are made after those.
        foreach (var (field, mark) in MarkedFields(owner.GetType()).Select(f => (f, f.GetCustomAttribute<FromViewAttribute>()!)).OrderBy(f => f.Item2.On is not null))
        {
            string name = Names.Of(field);
            // The field keeps its value and no element is made, so a view class that fills it must
            // also place what it makes.
            if (mark.Optional)
                continue;
            if (Names.IsAnchor(name) && (field.FieldType == typeof(SceneObject) || typeof(Transform).IsAssignableFrom(field.FieldType)))
            {
                _anchors.Add((field, owner));
                continue;
            }
            int before = _elements.Count;
            // The present value is handed over because assets, curves, gradients and records that
            // the class set itself are kept.
            if (Make(field.FieldType, name, mark, field.GetValue(owner)) is { } value)
                field.SetValue(owner, value);
            // For a list with several entries the row that holds them stands before them, so the
            // source is noted at the row and not at the first entry. A field that shares an object
            // adds nothing and leaves no source.
            if (_elements.Count > before)
                _elements[before].Source = (field, owner);
        }
    }

    /// <summary>Makes the value of a field; none leaves the field as it is.</summary>
    private object? Make(Type type, string name, FromViewAttribute mark, object? now)
    {
        // The order of the tests matters. Lists come first, and templates come before places and
        // components, since the same types would otherwise become visible elements of the view.
        if (Names.ItemOf(type) is { } item)
            return MakeList(type, item, name, mark);
        if (type.IsValueType || type == typeof(string) || typeof(Delegate).IsAssignableFrom(type))
            return null;
        if (typeof(Asset).IsAssignableFrom(type))
            return now ?? MakeAsset(type, name);
        // A curve without entries counts as missing, unlike a gradient, which is kept whenever it
        // is there.
        if (type == typeof(Curve))
            return now is Curve { Count: > 0 } ? now : Curve.Linear(0, 1);
        if (type == typeof(Gradient))
            return now ?? new Gradient((0, Color.White), (1, Color.White));
        if (Names.IsTemplate(name) && (type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type)))
            return MakeTemplate(type, name, mark);
        if (type == typeof(SceneObject) || type == typeof(Transform) || type == typeof(RectTransform))
        {
            var place = MakePlace(name, mark);
            return type == typeof(SceneObject) ? place.SceneObject : place;
        }
        if (typeof(Component).IsAssignableFrom(type))
            return type.IsAbstract ? null : MakeComponent(type, name, mark);
        // A class without an empty constructor can still be filled when the field already holds an
        // object. A class without marked fields has nothing to fill, so its field stays as it is.
        if (now is null && type.GetConstructor(Type.EmptyTypes) is null || MarkedFields(type).Length == 0)
            return null;
        return MakeRecord(type, name, mark, now);
    }

    private object? MakeList(Type type, Type item, string name, FromViewAttribute mark)
    {
        bool states = item == typeof(SceneObject) && Names.StateOf(name) is not null;
        // The first rule that applies wins: a list with On makes nothing and borrows, Per gives
        // one entry for each value, then a Count above 0, then 1 for states and 3 otherwise. With
        // Per set to an enumeration of five values, Count = 2 has no effect.
        int count = mark.On is not null ? 0 : mark.Per is { } per ? Enum.GetValues(per).Length : mark.Count > 0 ? mark.Count : states ? 1 : 3;
        bool seen = item == typeof(SceneObject) || typeof(Component).IsAssignableFrom(item) || MarkedFields(item).Length > 0;
        var values = new List<object>();
        int first = _elements.Count;
        for (int i = 0; i < count; i++)
        {
            int before = _elements.Count;
            // Entries are numbered from 1, and a single entry keeps the list's name. The new mark
            // passes on Style and Needs but not Count, On or In, which speak of the list as a
            // whole.
            if (Make(item, count == 1 ? name : $"{Names.One(name)}{i + 1}", new FromViewAttribute { Style = mark.Style, Needs = mark.Needs }, null) is { } value)
                values.Add(value);
            // Enum.GetNames and Enum.GetValues have the same order and length, so index i gives
            // the name that belongs to this entry. Finish writes these words on a button that has
            // no content.
            if (mark.Per is { } kinds && _elements.Count > before)
                _elements[before].Words = Elements.InWords(Enum.GetNames(kinds)[i]);
        }
        // Borrowed entries follow the order of the names in the mark. A name without an element,
        // or an element without a fitting object, is passed over, so the list can be shorter than
        // the names.
        foreach (string other in (mark.On ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (_elements.Find(e => Names.Same(e.Name, other)) is { } found && Names.Fit(found.Place.SceneObject, item) is { } same)
                values.Add(same);
        // A single element needs no row, and states stay separate because Arrange puts them below
        // each other.
        if (seen && !states && _elements.Count - first > 1)
        {
            // The elements of a list stay together, side by side.
            var made = _elements[first..];
            _elements.RemoveRange(first, made.Count);
            var row = Elements.New<HorizontalLayout>(name, _own.Transform);
            (row.Spacing, row.ExpandWidth) = (12, made[0].Role == Role.Button);
            // The row takes the role of its first entry. Receivers and layers become a picture,
            // because a row with the role Receiver would take in other elements by name, and one
            // with the role Layer would be stretched over the view.
            var whole = new Element(name, row.RectTransform, made[0].Role is Role.Receiver or Role.Layer ? Role.Picture : made[0].Role, mark);
            foreach (var e in made)
            {
                e.Place.SetParent(row.Transform, false);
                // Nest must not move the entries out of the row. They stay in the list of elements
                // all the same, so that On, anchors and Finish reach them.
                e.Placed = true;
            }
            _elements.Add(whole);
            _elements.AddRange(made);
        }
        _handlers.Lists[name] = values;
        var array = Array.CreateInstance(item, values.Count);
        for (int i = 0; i < values.Count; i++)
            array.SetValue(values[i], i);
        // The variable has the type Array, so it is passed as one argument, the collection that
        // the list copies. As an object[] it would be spread, and its entries would be taken for
        // arguments of the constructor.
        return type.IsArray ? array : Activator.CreateInstance(typeof(List<>).MakeGenericType(item), array);
    }

    private object? MakeAsset(Type type, string name)
    {
        if (type == typeof(Sprite))
        {
            string stem = Names.Stem(name).ToLowerInvariant();
            // A button style comes before an icon of the same name, and a white sprite is the last
            // resort. With the stem "green", the style "button.green" is tried first, then the
            // icon "green".
            return Theme.Has($"button.{stem}") ? Theme.Sprite($"button.{stem}") : Theme.HasIcon(stem) ? Theme.Icon(stem) : Sprite.White;
        }
        if (type == typeof(Clip))
            return _handlers.MakeClip(name, _own);
        if (type == typeof(Timeline))
            return _handlers.MakeTimeline(name, null);
        if (type == typeof(AnimGraph))
            return _handlers.MakeGraph(it.GetType(), _own);
        if (type == typeof(Font))
            return Font.Default;
        if (type == typeof(Material))
            return Shader.Find("UI/Default") is { } shader ? new Material(shader) { Name = name } : null;
        // Other kinds of assets cannot be made here, and the field stays as it is.
        return null;
    }

    private object? MakeTemplate(Type type, string name, FromViewAttribute mark)
    {
        // The search covers outer views too. If A has a template of B and B one of A, the inner
        // field gets the outer A that is still being built, and the recursion ends.
        if (World.Current.Part<Open>().Find(c => c.GetType() == type) is { } itself)
        {
            _templates.Add((name, null));
            return itself;
        }
        if (type.IsAbstract)
            return null;
        // A component class gets a full view of its own, made anew and not taken from the store in
        // Templates. A field of a scene object or transform tells nothing about its content and
        // gets a small picture.
        var made = typeof(Component).IsAssignableFrom(type) && !typeof(Transform).IsAssignableFrom(type) ? Template(type, "") : PlainTemplate(name);
        // A derived component satisfies a need as well. What is added is filled without being
        // alone, since the template already has its frame or panel.
        foreach (var need in mark.Needs ?? [])
            if (!made.SceneObject.Components.Exists(need.IsInstanceOfType))
                Fill(made.SceneObject.Add(need), "", false);
        _templates.Add((name, made));
        return type == typeof(SceneObject) ? made.SceneObject : made;
    }

    private static Component PlainTemplate(string name)
    {
        var world = World.Current;
        var before = world.BuildInto;
        world.BuildInto = world.Templates;
        var made = Elements.New<Image>(name, null).Style("icon");
        // The icon that the name stands for, or the background of the style "badge". It is set
        // after the style "icon", which may bring a sprite of its own.
        made.Sprite = Names.SignOf(name) is { } sign ? Theme.Icon(sign) : Theme.Sprite("badge");
        made.RectTransform.SizeDelta = new(44);
        world.BuildInto = before;
        return made.Transform;
    }

    private RectTransform MakePlace(string name, FromViewAttribute mark)
    {
        // On is taken as one name here, not as several. The field shares the object, and no second
        // element is made that would move it again.
        if (mark.On is { } other && _elements.Find(e => Names.Same(e.Name, other)) is { } same)
            return same.Place;
        // A name that marks a receiver wins over an icon that the name might also stand for.
        if (!Names.IsReceiver(name) && Names.SignOf(name) is { } sign)
        {
            var image = Elements.New<Image>(name, _own.Transform).Style("icon.small");
            (image.Sprite, image.RaycastTarget, image.Color) = (Theme.Icon(sign), false, Theme.Color(sign switch { "check" or "dot" => "green", "star" => "gold", _ => "text" }));
            Add(name, image, Role.Sign, mark);
            return image.RectTransform;
        }
        var place = (RectTransform)new SceneObject(name, typeof(RectTransform)).Transform;
        place.SetParent(_own.Transform, false);
        // Tested in this order: a name that fits both a layer and a state becomes a layer, and
        // what fits neither can take in others.
        Add(name, place, Names.IsLayer(name) ? Role.Layer : Names.StateOf(name) is not null ? Role.State : Role.Receiver, mark);
        return place;
    }

    private object? MakeComponent(Type type, string name, FromViewAttribute mark)
    {
        // The named object gets the component only if it has none that fits the type.
        if (mark.On is { } other && _elements.Find(e => Names.Same(e.Name, other)) is { } same)
            return same.Place.SceneObject.Components.Find(type.IsInstanceOfType) ?? same.Place.SceneObject.Add(type);
        if (typeof(Transform).IsAssignableFrom(type))
            return MakePlace(name, mark);
        // What shows nothing acts on the view as a whole, so it goes on the view's own object and
        // takes no place in the layout.
        if (IsPlayer(type) || !HasLook(type))
            return AddPart(type, name);
        // The frame's own close button serves the field.
        if (frame is not null && typeof(Button).IsAssignableFrom(type) && Names.Find(frame.Root, name) is { } given)
            return given.Components.Find(type.IsInstanceOfType) ?? given.Add(type);
        // The picture of a button is the one that it shows anyway.
        if (typeof(Image).IsAssignableFrom(type) && Names.Same(name, "ButtonImage") && _own.Get<Selectable>() is { Target: Image face } && type.IsInstanceOfType(face))
            return face;
        var made = Elements.Make(type, name, _own.Transform);
        if (frame is not null && Names.Same(name, "Title") && made.Get<TextLabel>() is { } title)
            title.Text = Elements.InWords(it.GetType().Name);
        // A style in the mark wins over one that the name suggests.
        if (mark.Style is not null)
            made.Style(mark.Style);
        else if (made is TextLabel or Localize)
            made.Style(TextStyleOf(name));
        else if (made is Image && (Elements.HasWord(name, "Portrait") || Elements.HasWord(name, "Avatar")))
            made.Style("portrait");
        // Follows the styles, because applying a style with a background replaces the sprite of an
        // image.
        if (made is Image sign && Names.SignOf(name) is { } icon)
            sign.Sprite = Theme.Icon(icon);
        // A component with marked fields is a view within the view. Its own builder arranges its
        // fields inside its object, so their names do not mix with those of this view.
        if (MarkedFields(type).Length > 0 || type.IsDefined(typeof(WithPartsAttribute)))
            Fill(made, "", false);
        if (made is Toggle)
        {
            // A check box needs words beside it to be understood.
            var row = Elements.New<HorizontalLayout>($"{name}Row", _own.Transform);
            (row.Spacing, row.ChildAlignment) = (16, Align.MiddleLeft);
            made.Under(row);
            var words = Elements.New<TextLabel>("Label", row.Transform).Style("body");
            (words.Text, words.RaycastTarget) = (Elements.InWords(Names.Stem(name)), false);
            // The row stands for the check box in the layout, so that box and words move together,
            // while the field gets the toggle itself.
            _elements.Add(new(name, row.RectTransform, Role.Bar, mark));
            return made;
        }
        Add(name, made, RoleOf(made, name), mark);
        return made;
    }

    /// <summary>Adds a component that acts on the whole view to the view's own object.</summary>
    private Component AddPart(Type type, string name)
    {
        if (typeof(ClipPlayer).IsAssignableFrom(type))
        {
            var player = _own.Add<ClipPlayer>();
            player.Clip = _handlers.MakeClip(name, _own);
            player.Add(player.Clip);
            return player;
        }
        if (typeof(TimelinePlayer).IsAssignableFrom(type))
        {
            var player = _own.Add<TimelinePlayer>();
            player.Timeline = _handlers.MakeTimeline(name, player);
            return player;
        }
        // Fields and parts that ask for the same type share one component. The component being
        // built is excepted, so that a field of its own type does not point back to it.
        if (_own.Components.Find(type.IsInstanceOfType) is { } known && !ReferenceEquals(known, it))
            return known;
        var part = _own.Add(type);
        if (part is Animator animator)
            animator.Graph = _handlers.MakeGraph(it.GetType(), _own);
        // The fields of a part are filled by this same builder. Their elements are placed among
        // those of the view, unlike those of a component with a look, which has a builder of its
        // own.
        if (MarkedFields(type).Length > 0)
        {
            _handlers.Listen(part);
            FillFields(part);
        }
        return part;
    }

    private object? MakeRecord(Type type, string name, FromViewAttribute mark, object? now)
    {
        // Make has checked that there is either a value or an empty constructor, so this does not
        // fail for want of one.
        object record = now ?? Activator.CreateInstance(type)!;
        var place = Elements.Group(name, _own.Transform);
        // A separate builder has its own list of elements, so names inside the record find each
        // other and not elements of the view.
        new ViewBuilder(it, null).FillRecord(record, place);
        _recordPlaces.Add((type, place));
        // A record whose fields show nothing, such as one with curves alone, leaves no empty
        // object in the layout.
        if (place.Transform.ChildCount > 0)
            Add(name, place.Transform, Role.Receiver, mark);
        else
            EngineObject.DestroyNow(place);
        return record;
    }

    private void SetAnchor(FieldInfo field, object owner)
    {
        string stem = Names.Stem(Names.Of(field));
        // Empty stems are left out, since such an anchor could not tell elements apart. Without a
        // match the anchor is the view's own object.
        var place = _elements.Find(e => e.Stem.Length > 0 && Names.Same(e.Stem, stem))?.Place ?? _own.Transform;
        field.SetValue(owner, field.FieldType == typeof(SceneObject) ? place.SceneObject : place);
    }

    private void Add(string name, Component made, Role role, FromViewAttribute mark) => _elements.Add(new(name, made.RectTransform, role, mark));

    /// <summary>
    /// The first match counts. A text with "Bar" in its name remains a text, because types are
    /// tested before that word, and an image is a sign or a picture depending on whether its name
    /// stands for an icon.
    /// </summary>
    private static Role RoleOf(Component made, string name) => made switch
    {
        _ when Names.IsLayer(name) && made is Graphic or CanvasGroup => Role.Layer,
        TextLabel or Localize => Names.IsTitle(name) ? Role.Title : Role.Text,
        Slider or InputField or Dropdown => Role.Bar,
        Selectable => Role.Button,
        ScrollRect => Role.Scroll,
        _ when Elements.HasWord(name, "Bar") || made.GetType().Name.EndsWith("Bar", StringComparison.Ordinal) => Role.Bar,
        _ when made.GetType().Name.EndsWith("Button", StringComparison.Ordinal) => Role.Button,
        Graphic => Names.SignOf(name) is null ? Role.Picture : Role.Sign,
        LayoutGroup => Role.Receiver,
        _ => Role.Picture,
    };

    /// <summary>
    /// A title is set larger in meaning than in name: inside a frame it takes the style "title" of
    /// a page, and in a row or card "heading".
    /// </summary>
    private string TextStyleOf(string name) =>
        Names.IsTitle(name) ? frame is null ? "heading" : "title"
        : Names.IsNumber(name) ? "number"
        : Names.IsCaption(name) ? "caption"
        : "body";

    // Places

    /// <summary>Puts elements into those that their names say they belong to.</summary>
    private void Nest()
    {
        foreach (var e in _elements)
        {
            if (e.Placed || e.Role == Role.Fixed)
                continue;
            // A field named by In wins over the names' own relation. If no element has that name,
            // this one stays free and is placed with the rest.
            var into = e.Mark.In is { } named ? _elements.Find(o => Names.Same(o.Name, named)) : Holder(e);
            // Two elements that name each other would form a circle, and Contains and Arrange
            // would not come to an end.
            if (into is null || ReferenceEquals(into, e) || Contains(e, into))
                continue;
            e.Placed = true;
            // IsTitleOf also acts: where it returns true, the text's object is gone and the field
            // holds the button's own component.
            if (into.Role != Role.Button || !IsTitleOf(into, e))
                into.Inside.Add(e);
        }
        // Drops the texts that were replaced by a button's own. It waits until the loop is over,
        // because a list must not change while it is walked.
        _elements.RemoveAll(e => e.Place.Destroyed);
        // An object into which templates are cloned shows them in a row or column, and scrolls where the class has a scroll view.
        var scrolls = _elements.Where(e => e.Role == Role.Scroll).ToList();
        foreach (var (name, view) in _templates)
        {
            string stem = Names.Stem(name);
            // The longest stem with which the template's stem begins wins. For a template with the
            // stem RewardItem, an empty receiver Reward is preferred to one called Re. Otherwise a
            // sole template may use a receiver that is named as one.
            var list = _elements.Where(e => e.Role == Role.Receiver && e.Inside.Count == 0 && Names.Starts(stem, e.Stem)).MaxBy(e => e.Stem.Length)
                ?? _elements.Find(e => e.Role == Role.Receiver && e.Inside.Count == 0 && Names.IsReceiver(e.Name) && _templates.Count == 1);
            // An existing layout means that another template has already taken this receiver.
            if (list is null || list.Place.SceneObject.Get<LayoutGroup>() is not null)
                continue;
            // The names may extend each other in either direction. Failing that, the scroll view
            // is used if just one is left.
            var scroll = scrolls.Find(s => Names.Starts(s.Stem, list.Stem) || Names.Starts(list.Stem, s.Stem)) ?? (scrolls.Count == 1 ? scrolls[0] : null);
            // In a row or card there is little room, so clones stand side by side and keep their
            // own size.
            if (frame is null && scroll is null)
            {
                var line = list.Place.SceneObject.Add<HorizontalLayout>();
                (line.Spacing, line.ControlWidth, line.ControlHeight) = (12, false, false);
                continue;
            }
            // A template without a known size passes zero, for which List chooses a column.
            List(list.Place, view?.RectTransform.Rect.Size ?? default);
            if (scroll is null)
                continue;
            // A scroll view shows one list. Those that remain after the loop get an empty content
            // object of their own.
            scrolls.Remove(scroll);
            list.Placed = true;
            SetContent(scroll, list.Place);
        }
        foreach (var scroll in scrolls)
            SetContent(scroll, (RectTransform)Elements.Group("Content", scroll.Place).Transform);
        // Scroll views are left out, since SetContent has arranged their contents inside the
        // content object.
        foreach (var e in _elements)
            if (e.Inside.Count > 0 && e.Role != Role.Scroll)
                Arrange(e.Place, e.Inside);
    }

    /// <summary>Whether a text is the title of a button. Where the button brings a label of its own, the field gets that one.</summary>
    private static bool IsTitleOf(Element button, Element text)
    {
        // An element without a source has no field that could be redirected, so it stays a
        // separate text. The same holds where the button contains nothing of the field's type.
        if (text.Source is not var (field, owner) || button.Place.GetInChildren<Component>(true).FirstOrDefault(field.FieldType.IsInstanceOfType) is not { } own)
            return false;
        field.SetValue(owner, own);
        EngineObject.DestroyNow(text.Place.SceneObject);
        return true;
    }

    /// <summary>Arranges the entries of a list: wide ones below each other, small ones in a grid.</summary>
    private static void List(RectTransform place, Vector2 entry)
    {
        // Entries from 446 wide on, half of RowWidth, would not fit twice with a gap and go into a
        // column. So do entries of unknown size, which would give a grid cells of no width. An
        // entry 300 wide goes into the grid.
        if (entry.X >= RowWidth / 2 || entry.X <= 0)
        {
            var column = place.SceneObject.Add<VerticalLayout>();
            (column.Spacing, column.ExpandWidth, column.ControlHeight) = (16, true, false);
            return;
        }
        var grid = place.SceneObject.Add<GridLayout>();
        (grid.CellSize, grid.Spacing, grid.ChildAlignment) = (entry, new(16), Align.UpperCenter);
    }

    private static void SetContent(Element scroll, RectTransform content)
    {
        var view = scroll.Place.SceneObject.Get<ScrollRect>()!;
        content.SetParent(scroll.Place, false);
        Elements.Top(content);
        // A list for templates already has the layout that List chose, and that one is kept.
        if (content.SceneObject.Get<LayoutGroup>() is null)
        {
            var column = content.SceneObject.Add<VerticalLayout>();
            (column.Spacing, column.ControlWidth, column.ControlHeight, column.ChildAlignment) = (12, false, false, Align.UpperCenter);
        }
        // The content grows with its entries, so that it can become higher than the scroll view
        // and there is something to scroll.
        content.SceneObject.Add<FitContent>().Height = true;
        view.Content = content;
        Arrange(content, scroll.Inside);
    }

    private Element? Holder(Element e)
    {
        Element? best = null;
        foreach (var o in _elements)
        {
            // An element cannot go into itself or into something that it already holds, directly
            // or further in.
            if (ReferenceEquals(o, e) || o.Placed && Contains(e, o))
                continue;
            // Names.StateOf gives a name here, because MakePlace assigns the role State only where
            // it does.
            string stem = o.Role == Role.State ? Names.StateOf(o.Name)! : o.Stem;
            // Between two elements that both hold others, the stem of the inner one must be
            // longer, or equal names could hold each other. A receiver Reward takes the receiver
            // RewardList, not the reverse. A state may also take a receiver or scroll view of the
            // same stem.
            bool fits = o.Role == Role.Button
                // A button takes only its own text and picture.
                ? e.Role is Role.Text or Role.Title or Role.Picture && Names.Same(stem, e.Stem) && o.Place.SceneObject.Get<Selectable>() is not null
                : o.Holds && stem.Length > 0 && Names.Starts(e.Stem, stem) && (!e.Holds || e.Stem.Length > stem.Length || o.Role == Role.State && e.Role != Role.State);
            // The closest relation wins: the longer stem, and a button before the others, since it
            // matches the whole stem.
            if (fits && (best is null || stem.Length > best.Stem.Length || o.Role == Role.Button))
                best = o;
        }
        return best;
    }

    /// <summary>
    /// Follows the contents down through all levels. It ends because Nest refuses to close a
    /// circle.
    /// </summary>
    private static bool Contains(Element outer, Element inner) => outer.Inside.Exists(e => ReferenceEquals(e, inner) || Contains(e, inner));

    /// <summary>Arranges elements in a row: pictures on the left, texts and bars in the middle, buttons and icons on the right. States stand below each other.</summary>
    private static void Arrange(RectTransform into, List<Element> inside, bool tile = false)
    {
        if (inside.Count == 0)
            return;
        var layers = inside.Where(e => e.Role == Role.Layer).ToList();
        var states = inside.Where(e => e.Role == Role.State).ToList();
        var left = inside.Where(e => e.Role is Role.Picture or Role.Receiver).ToList();
        var middle = inside.Where(e => e.Role is Role.Title or Role.Text or Role.Bar or Role.Scroll).ToList();
        var right = inside.Where(e => e.Role is Role.Button or Role.Sign).ToList();
        // Empty groups are dropped but the lists themselves are kept, so that the code below can
        // tell by reference which group it has.
        var groups = ((List<Element>[])[left, middle, right]).Where(g => g.Count > 0).ToList();
        if (into.SceneObject.Get<Selectable>() is not null)
        {
            // A button arranges its own content.
            foreach (var e in groups.SelectMany(g => g))
                e.Place.SetParent(into, false);
        }
        else
        {
            var row = into;
            // States need a column and the rest a row, and one object cannot have both layouts.
            // The rest gets an object "Row", which is added first and so lies above the states.
            if (states.Count > 0 && groups.Count > 0)
            {
                row = (RectTransform)new SceneObject("Row", typeof(RectTransform)).Transform;
                row.SetParent(into, false);
            }
            if (states.Count > 0)
                Line<VerticalLayout>(into, [.. states.Select(s => s.Place)]);
            if (tile)
                foreach (var e in middle)
                    if (Theme.Has($"{e.Place.SceneObject.Style}.center"))
                        e.Place.Style($"{e.Place.SceneObject.Style}.center");
            if (tile || groups.Count == 1)
            {
                var all = groups.SelectMany(g => g).Select(e => e.Place).ToList();
                // A single group needs no columns. Three texts stand below each other, two buttons
                // side by side, and a tile puts everything below each other.
                if (tile || ReferenceEquals(groups[0], middle))
                    Line<VerticalLayout>(row, all);
                else
                    Line<HorizontalLayout>(row, all);
            }
            else if (groups.Count > 1)
            {
                var columns = new List<RectTransform>();
                foreach (var group in groups)
                    if (group.Count == 1)
                    {
                        columns.Add(group[0].Place);
                        // The middle takes the spare width and so pushes the right group to the
                        // edge. A width share that a style has set is kept.
                        if (ReferenceEquals(group, middle))
                            group[0].Place.SceneObject.GetOrAddComponent<LayoutElement>().FlexibleWidth ??= 1;
                    }
                    else
                    {
                        // Card looks for these names to hand the columns to the view classes, so
                        // they must agree with the ones there.
                        var column = (RectTransform)new SceneObject(ReferenceEquals(group, left) ? "Left" : ReferenceEquals(group, middle) ? "Middle" : "Right", typeof(RectTransform)).Transform;
                        column.SetParent(row, false);
                        var places = group.Select(e => e.Place).ToList();
                        if (ReferenceEquals(group, middle))
                        {
                            Line<VerticalLayout>(column, places);
                            column.SceneObject.Add<LayoutElement>().FlexibleWidth = 1;
                        }
                        else
                            Line<HorizontalLayout>(column, places);
                        columns.Add(column);
                    }
                Line<HorizontalLayout>(row, columns);
            }
        }
        // Layers come last, because Line moves what it places to the end, and a layer in front
        // must lie behind none of it.
        foreach (var layer in layers)
            Cover(into, layer);
    }

    private static void Line<L>(RectTransform into, List<RectTransform> places) where L : LineLayout
    {
        // Removed at once and not at the end of the frame, so that two layouts do not compete for
        // the same children.
        if (into.SceneObject.Get<LayoutGroup>() is { } other and not L)
            EngineObject.DestroyNow(other);
        // A layout of the right kind keeps its settings. The defaults below are for a new one.
        if (into.SceneObject.Get<L>() is null)
        {
            var line = into.SceneObject.Add<L>();
            line.Spacing = 12;
            line.ChildAlignment = line is HorizontalLayout ? Align.MiddleLeft : Align.MiddleCenter;
            line.ExpandWidth = line is VerticalLayout;
        }
        foreach (var place in places)
        {
            place.SetParent(into, false);
            // Moving each place to the end in turn gives the children the order of the list,
            // including those that were children before.
            place.SiblingIndex = int.MaxValue;
        }
    }

    /// <summary>Makes an element fill its parent without a part in the layout. Backgrounds lie behind everything else.</summary>
    private static void Cover(RectTransform place, Element layer)
    {
        layer.Place.SetParent(place, false);
        layer.Place.SiblingIndex = Elements.HasWord(layer.Name, "Background") ? 0 : int.MaxValue;
        Elements.Stretch(layer.Place);
        // Otherwise the layout of the parent would give the layer a slot in the row and undo the
        // stretching.
        layer.Place.SceneObject.GetOrAddComponent<LayoutElement>().Ignore = true;
        // An image with a sprite keeps its look. Of those without, backgrounds and overlays stay
        // plain, and the others get a border so that what lies behind them can be seen.
        if (layer.Place.SceneObject.OwnGraphic is Image { Sprite: null } image)
        {
            image.KeepAspect = false;
            if (!Elements.HasWord(layer.Name, "Background") && !Elements.HasWord(layer.Name, "Overlay"))
                image.Style(Elements.HasWord(layer.Name, "Highlight") || Elements.HasWord(layer.Name, "Glow") ? "frame.highlight" : "frame");
        }
    }

    /// <summary>The simplest frame, for rows and cards. A view that stands alone also gets a panel.</summary>
    private Frame Card(bool alone)
    {
        var root = _own.Add<RectTransform>();
        var free = _elements.Where(e => !e.Placed).ToList();
        int labels = _elements.Count(e => e.Role is Role.Title or Role.Text);
        // A tile has a free picture, at most two texts, and nothing that needs width. Buttons do
        // not prevent it: a picture with a title, a number and a button is a tile, and a third
        // text makes it a card. Texts are counted even where they lie inside other elements.
        bool tile = free.Exists(e => e.Role == Role.Picture) && labels <= 2 && !free.Exists(e => e.Role is Role.Bar or Role.Scroll or Role.State or Role.Receiver);
        Arrange(root, free, tile);
        // A view that has a graphic or is a control already has a face, and one that consists of
        // layers draws its own.
        if (alone && _own.OwnGraphic is null && _own.Get<Selectable>() is null && free.Exists(e => e.Role != Role.Layer))
        {
            _own.Add<Image>().RaycastTarget = false;
            it.Style(tile ? "tile" : "card");
            // Texts or bars beside something else, such as a picture or a button, make a full row,
            // to which Settle gives at least RowWidth.
            _wide = !tile && free.Exists(e => e.Role is Role.Bar or Role.Text or Role.Title) && free.Exists(e => e.Role is not (Role.Bar or Role.Text or Role.Title or Role.Layer));
        }
        // Arrange makes a column only for a group of several elements beside another group. Where
        // there is none, view classes get the root instead.
        RectTransform Column(string name) => (RectTransform?)root.Find(name) ?? root;
        return new Frame(root, Column("Left"), Column("Middle"), Column("Right"));
    }

    /// <summary>Places titles in the header, buttons in the footer and everything else in the body, where scrolling parts come last and take the remaining room.</summary>
    private void PlacePage(Frame frame)
    {
        // The sort is stable and false comes before true, so scroll views go last and the others
        // keep the order of their fields.
        foreach (var e in _elements.Where(e => !e.Placed).OrderBy(e => e.Role == Role.Scroll).ToList())
        {
            if (e.Role == Role.Layer)
            {
                Cover(frame.Root, e);
                if (Elements.HasWord(e.Name, "Background"))
                    // Index 1 keeps the element in front of the backdrop.
                    e.Place.SiblingIndex = 1;
                continue;
            }
            var into = e.Role switch { Role.Title => frame.Header, Role.Button => frame.Footer, _ => frame.Body };
            e.Place.SetParent(into, false);
        }
        // A page without any title shows the name of its class in words.
        if (frame.Header.ChildCount > 0 || _elements.Exists(e => e.Role == Role.Title && !e.Placed))
            return;
        var title = (TextLabel)Elements.Make(typeof(TextLabel), "Title", frame.Header);
        title.Text = Elements.InWords(it.GetType().Name);
        title.Style("title");
    }

    /// <summary>Completes the elements: buttons without a text get one, empty markers their name, and small controls a larger area for taps.</summary>
    private void Finish()
    {
        foreach (var e in _elements)
        {
            var o = e.Place.SceneObject;
            // The object is made and stays bound, but it is switched off, so fields and handlers
            // that refer to it still work.
            if (Elements.HasWord(e.Name, "Cheat") && !Templates.Cheats)
                o.SetActive(false);
            // Components got this style when they were made. This reaches places and the rows of
            // lists, which did not.
            if (e.Mark.Style is { } style && o.Style != style)
                e.Place.Style(style);
            if (e.Role == Role.Button && o.Get<Button>() is not null && o.Get<HorizontalLayout>() is not null && e.Place.ChildCount == 0)
            {
                // The assignments in the condition are true whenever they are reached and serve to
                // set the name of the icon. A button with "Close" in its name, which stands for no
                // icon itself, gets "close".
                if (Names.SignOf(e.Name) is { } sign || Elements.HasWord(e.Name, "Info") && (sign = "info") != null || Elements.HasWord(e.Name, "Close") && (sign = "close") != null)
                {
                    var icon = Elements.New<Image>("Icon", e.Place).Style("icon.small");
                    (icon.Sprite, icon.RaycastTarget) = (Theme.Icon(sign), false);
                }
                else
                {
                    var label = Elements.New<TextLabel>("Label", e.Place);
                    (label.Text, label.RaycastTarget) = (e.Words, false);
                }
            }
            if (e.Role == Role.Button && o.Style.StartsWith("button", StringComparison.Ordinal))
            {
                // Theme.Apply writes the text style of a button to labels that have no style of
                // their own. Clearing it and applying the button's style again gives new and
                // borrowed labels the right colour and font.
                foreach (var label in o.GetInChildren<TextLabel>(true))
                    label.SceneObject.Style = "";
                e.Place.Style(o.Style);
            }
            // One component means that the object has nothing but its transform. Its name is shown
            // so that the place can be seen, unless the name says that other things are to be put
            // there.
            if (e.Role == Role.Receiver && e.Place.ChildCount == 0 && o.Components.Count == 1 && !Names.IsReceiver(e.Name))
            {
                var label = (TextLabel)Elements.Make(typeof(TextLabel), "Label", e.Place);
                label.Text = Elements.InWords(e.Name);
                label.Style("caption");
                o.Add<HorizontalLayout>();
            }
            else if (e.Role == Role.Receiver && e.Place.ChildCount == 0 && o.Get<LayoutElement>() is null)
            {
                // A receiver that is still empty would shrink to nothing in a layout, so it keeps
                // a square of 88.
                var wish = o.Add<LayoutElement>();
                (wish.MinWidth, wish.MinHeight) = (LeastTouch, LeastTouch);
            }
        }
    }

    /// <summary>Lays the template out once, because callers ask it for its size.</summary>
    private void Settle(bool sized)
    {
        var root = _own.Add<RectTransform>();
        if (!sized)
        {
            // The template gets the size of the screen that it is made for.
            var screen = new Vector2(1080, 1920);
            // With both anchors at one point, SizeDelta is the size itself. The frame's anchors
            // are put back after the layout, so that the page fits its later parent, while the
            // objects inside keep the places just computed.
            var (min, max) = (root.AnchorMin, root.AnchorMax);
            (root.AnchorMin, root.AnchorMax, root.SizeDelta) = (new(0.5f), new(0.5f), screen);
            Layout.RebuildNow(root);
            (root.AnchorMin, root.AnchorMax, root.SizeDelta) = (min, max, default);
            return;
        }
        bool touched = _own.GetInChildren<Selectable>(true).Length > 0;
        float least = touched ? LeastTouch : 1;
        // The width comes first and is laid out before the height is asked for, because the height
        // of wrapped text depends on it.
        foreach (var axis in (Axis[])[Axis.Horizontal, Axis.Vertical])
        {
            float wanted = Layout.Preferred(root, axis);
            // A wide row that wants 400 gets 892, and a tile with a button that wants 60 gets 88.
            // A view that wants nothing and has no layout keeps its size. Heights end at 1600.
            if (wanted > 0 || _own.Get<LayoutGroup>() is not null)
                root.SetSize(axis, Math.Clamp(wanted, _wide && axis == Axis.Horizontal ? RowWidth : least, axis == Axis.Horizontal ? PageWidth : 1600));
            Layout.RebuildNow(root);
        }
    }

    // Types

    private static readonly System.Collections.Concurrent.ConcurrentDictionary<Type, FieldInfo[]> _marked = new();

    /// <summary>The marked fields of a class: those of base classes first, each class in the order of its code.</summary>
    public static FieldInfo[] MarkedFields(Type type) => _marked.GetOrAdd(type, static type =>
    {
        var fields = new List<FieldInfo>();
        // Private fields of base classes are not reported for a derived type, so the code climbs
        // through the classes and puts the fields of each base before those found so far.
        // DeclaredOnly keeps inherited ones from appearing twice.
        for (Type? t = type; t is not null && t != typeof(object); t = t.BaseType)
            fields.InsertRange(0, t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(f => f.IsDefined(typeof(FromViewAttribute))).OrderBy(f => f.MetadataToken));
        return [.. fields];
    });

    /// <summary>
    /// Compares exact types. A class derived from one of these is judged by HasLook instead.
    /// </summary>
    private static bool IsPlayer(Type type) =>
        type == typeof(Canvas) || type == typeof(CanvasGroup) || type == typeof(Raycaster) || type == typeof(Animator) || type == typeof(ClipPlayer) || type == typeof(TimelinePlayer) || type == typeof(AudioSource);

    /// <summary>Whether a component of this type shows something. Others are added to the object on which they act.</summary>
    private static bool HasLook(Type type, int depth = 0)
    {
        if (typeof(Graphic).IsAssignableFrom(type) || typeof(Selectable).IsAssignableFrom(type) || typeof(ScrollRect).IsAssignableFrom(type) || typeof(LayoutGroup).IsAssignableFrom(type)
            || typeof(Renderer).IsAssignableFrom(type) || type == typeof(Localize) || type == typeof(Camera) || type == typeof(Light))
            return true;
        // Classes whose fields refer to each other would be followed without end. Beyond this
        // depth a type counts as showing something only if its own class is one of those above.
        if (depth > 4)
            return false;
        foreach (var field in MarkedFields(type))
        {
            var t = Names.ItemOf(field.FieldType) ?? field.FieldType;
            // Such fields put nothing visible into the view when they are filled, so they do not
            // give the component a look either.
            if (field.GetCustomAttribute<FromViewAttribute>()!.Optional || Names.IsAnchor(Names.Of(field)) || Names.IsTemplate(Names.Of(field)))
                continue;
            if (t == typeof(SceneObject) || typeof(Transform).IsAssignableFrom(t) || typeof(Component).IsAssignableFrom(t) && !IsPlayer(t) && HasLook(t, depth + 1))
                return true;
        }
        return false;
    }
}

namespace Engine.Views;

/// <summary>Marks a field that the object's view fills and that copies keep.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FromViewAttribute : Attribute
{
    /// <summary>Whether the field stays empty unless a view class fills it.</summary>
    public bool Optional { get; set; }

    /// <summary>The number of entries in a list: 3 unless it is set here or by <see cref="Per"/>.</summary>
    public int Count { get; set; }

    /// <summary>An enumeration: the list gets one entry for each of its values.</summary>
    public Type? Per { get; set; }

    /// <summary>Names of fields, separated by blanks, that stand on the same objects as this one.</summary>
    public string? On { get; set; }

    /// <summary>The name of the field whose object holds this one.</summary>
    public string? In { get; set; }
    public string? Style { get; set; }

    /// <summary>Components that the view's object must have.</summary>
    public Type[]? Needs { get; set; }
}

/// <summary>Names components that the view needs and that no field names.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WithPartsAttribute(params Type[] components) : Attribute
{
    public Type[] Components => components;
}

/// <summary>Marks a method that is called when a control is tapped. Without a name of a control, the method's own name tells it: HandleOnClaimButtonTapped belongs to ClaimButton.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class OnTapAttribute(string? control = null, object? argument = null) : Attribute
{
    public string? Control => control;
    public object? Argument => argument;

    /// <summary>The control appears in debug builds only.</summary>
    public bool Cheat { get; set; }
}

[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class OnChangeAttribute(string control) : Attribute
{
    public string Control => control;
}

/// <summary>Marks a method that the named timeline or clip calls, so many seconds after its start.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class OnSignalAttribute(string player, float at, object? argument = null) : Attribute
{
    public string Player => player;
    public float At => at;
    public object? Argument => argument;
}

/// <summary>The asset names under which the view can be loaded.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ViewNameAttribute(params string[] names) : Attribute
{
    public string[] Names => names;
}

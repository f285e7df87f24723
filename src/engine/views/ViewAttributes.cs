namespace Engine.Views;

/// <summary>A field that the object's view fills and that copies keep.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FromViewAttribute : Attribute
{
    /// <summary>None by default; a view class may fill it.</summary>
    public bool Optional { get; set; }

    /// <summary>Entries of a list: 3 unless set here or by <see cref="Per"/>.</summary>
    public int Count { get; set; }

    /// <summary>One entry for each value of this enumeration.</summary>
    public Type? Per { get; set; }

    /// <summary>Fields that live on the same objects as this one, with blanks between.</summary>
    public string? On { get; set; }

    /// <summary>The field that this one lies inside.</summary>
    public string? In { get; set; }
    public string? Style { get; set; }

    /// <summary>Components that the template must carry.</summary>
    public Type[]? Needs { get; set; }
}

/// <summary>Components that the view needs and no field names.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WithPartsAttribute(params Type[] components) : Attribute
{
    public Type[] Components => components;
}

/// <summary>Without a control, the method's own name tells the button: HandleOnClaimButtonTapped finds ClaimButton.</summary>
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

/// <summary>Called by the named timeline or clip, so many seconds after its start.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class OnSignalAttribute(string player, float at, object? argument = null) : Attribute
{
    public string Player => player;
    public float At => at;
    public object? Argument => argument;
}

/// <summary>Asset names under which the view is found.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ViewNameAttribute(params string[] names) : Attribute
{
    public string[] Names => names;
}

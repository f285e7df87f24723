using Microsoft.CodeAnalysis;

namespace Kaln.Breaks;

internal enum Form
{
    /// <summary>A condition that always holds.</summary>
    True,
    /// <summary>A condition that never holds.</summary>
    False,
    /// <summary>Whether a border belongs to what it ends.</summary>
    Border,
    /// <summary>Another expression in place of this one.</summary>
    Other,
    /// <summary>A statement, or all that a method or function without a result does. Another one may take its place.</summary>
    LeftOut,
    /// <summary>An entry of a list.</summary>
    EntryLeftOut,
    /// <summary>A case of several. What it was for goes to those after it.</summary>
    CaseLeftOut,
    /// <summary>A named number.</summary>
    Constant,
}

/// <summary>A mistake that somebody could make at this place.</summary>
/// <param name="Other">What stands there instead, what is true on a border, or the type of an entry.</param>
internal sealed record Change(SyntaxNode Node, Form Form, string Text, SyntaxNode? Other = null)
{
    /// <summary>From 1 on.</summary>
    public int Id { get; set; }
    public string File { get; init; } = "";
    public int Line { get; init; } = Node.GetLocation().GetLineSpan().StartLinePosition.Line + 1;
    public Place Place => new(Id, File, Line, Text);
}

/// <summary>What is left of a change once it is compiled.</summary>
internal sealed record Place(int Id, string File, int Line, string Text)
{
    public override string ToString() => $"{File}:{Line}  {Text}";
}

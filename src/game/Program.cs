Console.WriteLine("Kaln");
